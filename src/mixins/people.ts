import type { PickerData } from '@contracts/account/groups'
import { defineComponent } from 'vue'
import { failureText } from '@/services/charts/failure-text'
import { fetchPickerData, getPickerCache } from '@/services/people/people'
import { membersByGroup, sectionsOf, type GroupSection, type GroupWithMembers } from '@/utils/people/people'
import { captureSession, isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'

/** How many people are drawn at first, and how many more near the end of the list. Some users have thousands. */
const firstPeople = 60
const morePeople = 240
/** With more people than this one rather types a name than looks for it. */
const peopleOverview = 12

/** The user's groups and their members, for pages and sheets that list them. */
export const peopleMixin = defineComponent({
  data: () => ({
    /** Null until they are known. A failed load leaves the last good ones. */
    people: null as PickerData | null,
    peopleError: '',
    peopleSession: null as SessionToken | null,
    expandedGroups: [] as number[],
    peopleShown: firstPeople,
    peopleSearch: '',
  }),
  computed: {
    groups(): GroupWithMembers[] {
      return this.people ? membersByGroup(this.people) : []
    },
    canSearchPeople(): boolean {
      return (this.people?.members.length ?? 0) > peopleOverview
    },
    /** The part of a name that is looked for, "" when none is. */
    peopleWanted(): string {
      return this.canSearchPeople ? this.peopleSearch.trim().toLowerCase() : ''
    },
    /** The groups, or who was found in them. */
    peopleSections(): GroupSection[] {
      const { peopleWanted: wanted, groups, peopleShown } = this
      if (!wanted) return sectionsOf(groups, this.isExpanded, peopleShown)
      const found = groups.map((group) => ({
        ...group,
        members: group.members.filter(({ name }) => name.toLowerCase().includes(wanted)),
      }))
      return sectionsOf(
        found.filter(({ members }) => members.length),
        () => true,
        peopleShown,
      )
    },
  },
  methods: {
    isExpanded(id: number): boolean {
      return this.expandedGroups.includes(id)
    },
    toggleGroup(id: number) {
      const others = this.expandedGroups.filter((each) => each !== id)
      this.expandedGroups = this.isExpanded(id) ? others : [...others, id]
    },
    /** For whoever nears the end of the list. */
    showMorePeople() {
      if (this.peopleShown < (this.people?.members.length ?? 0)) this.peopleShown += morePeople
    },
    /** Shows what is known at once, and what the server says when it comes. */
    async loadPeople() {
      const known = getPickerCache()
      if (known || !isSessionCurrent(this.peopleSession)) this.people = known
      if (!this.people) this.peopleShown = firstPeople
      const session = captureSession()
      this.peopleSession = session
      this.peopleError = ''
      try {
        const people = await fetchPickerData()
        if (isSessionCurrent(session)) this.people = people
      } catch (error) {
        if (isSessionCurrent(session)) this.peopleError = failureText(error)
      }
    },
  },
})
