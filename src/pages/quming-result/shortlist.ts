import type { NamingCandidate } from '@contracts/naming/proposals'
import { isRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { clipboard } from '@/host/clipboard'
import { feedback } from '@/host/feedback'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { naming } from './naming'
import { genderNumber } from '@/utils/people/genders'

/** A favoured name, whole. */
export interface ShortlistEntry {
  name: string
  score: number
  wuxing: string[]
  kangxi: number[]
  /** The tab in which it was found. */
  from: string
  /** Why it fits. Older ones have it only while they are among the proposals on the page. */
  candidate?: NamingCandidate
}

const unexplained = {
  pinyin: [],
  breakdown: {},
  reasons: [],
  zodiacDetails: [],
  poetrySource: null,
  chars: [],
  tabooWarnings: [],
}

const storageKey = 'quming_result_shortlist'
const mostNames = 30
const mostProfiles = 20

interface Profile {
  names: ShortlistEntry[]
  at: number
}

function readProfiles(): Record<string, Profile> {
  const stored = safeGet(storageKey)
  return isRecord(stored) ? (stored as Record<string, Profile>) : {}
}

/** The names that parents keep in mind for this child, on this device. */
export const shortlist = defineComponent({
  mixins: [naming],
  data: () => ({ shortlist: [] as ShortlistEntry[], shortlistOpen: true }),
  computed: {
    shortlistProfile(): string {
      return [this.category, this.surname, this.timestamp, genderNumber(this.gender)].join('|')
    },
    /** The best first. */
    favourites(): ShortlistEntry[] {
      return [...this.shortlist].sort((one, other) => other.score - one.score)
    },
    /** The same with their reasons. */
    chosenNames(): NamingCandidate[] {
      return this.favourites.map(({ name, candidate, ...facts }) => {
        const known = candidate ?? this.nameList.find((each) => this.wholeName(each.name) === name)
        return { ...unexplained, ...facts, ...known, name }
      })
    },
  },
  methods: {
    loadShortlist(): void {
      const names = readProfiles()[this.shortlistProfile]?.names
      this.shortlist = Array.isArray(names) ? names : []
    },
    isFavourite(name: string): boolean {
      return this.shortlist.some((entry) => entry.name === name)
    },
    /** `name` is the whole one, under which both tabs keep it. */
    toggleShortlist(name: string, candidate: NamingCandidate, from: string): void {
      const { score, wuxing, kangxi } = candidate
      if (this.isFavourite(name)) return this.removeFavourite(name)
      if (this.shortlist.length >= mostNames) return feedback.toast(`备选最多${mostNames}个，可先删掉几个`)
      this.saveShortlist([...this.shortlist, { name, score, wuxing, kangxi, from, candidate }])
      this.shortlistOpen = true
    },
    removeFavourite(name: string): void {
      this.saveShortlist(this.shortlist.filter((entry) => entry.name !== name))
    },
    saveShortlist(names: ShortlistEntry[]): void {
      this.shortlist = names
      const newest = Object.entries(readProfiles())
        .filter(([profile]) => profile !== this.shortlistProfile)
        .sort(([, one], [, other]) => (other.at || 0) - (one.at || 0))
      const own: [string, Profile][] = names.length
        ? [[this.shortlistProfile, { names, at: Date.now() }]]
        : []
      safeSet(storageKey, Object.fromEntries([...own, ...newest].slice(0, mostProfiles)))
    },
    async copyShortlist(): Promise<void> {
      const text = this.favourites.map(({ name, score }) => `${name} ${score}分`).join('\n')
      feedback.toast((await clipboard.write(text)) ? '已复制' : '复制失败，请重试')
    },
    async clearShortlist(): Promise<void> {
      const content = `确定清空这 ${this.shortlist.length} 个备选名字？`
      const { confirm } = await feedback.modal({ title: '清空备选', content })
      if (confirm) this.saveShortlist([])
    },
  },
})
