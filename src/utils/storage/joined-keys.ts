import { joinedChat } from '@contracts/records/joined-field'
import { later, members, rows, texts, type Join } from '@/host/joins'
import { joinNotes } from '@/utils/notes/joined-tabs'
import { joinRecords } from '@/utils/records/joined-tabs'

/**
 * Stored values in which two tabs may write at the same moment, and how the two become one. Of all others the later write
 * counts, whole. Whoever keeps a list that people miss when it loses something adds it here: nothing else notices.
 */

/** The lists of casts and of cases. */
export const recordLists = /^(.*(History|Records|CaseList|_history|_cases)|divinationCaseList_.*)$/

const joinChats: Join = (base, theirs, mine) =>
  Array.isArray(theirs) && Array.isArray(mine) ? joinedChat(theirs, mine) : later(base, theirs, mine)

const least: Join = (_base, theirs, mine) => Math.min(Number(theirs) || 0, Number(mine) || 0)

const joins: readonly (readonly [keys: RegExp, join: Join])[] = [
  [recordLists, joinRecords],
  [/^unlinkedAiHistory$/, joinRecords],
  [/^inspiration_notes_v2_/, joinNotes],
  [/^inspiration_notes_drafts_/, members()],
  [/^case_reminders$/, rows(members())],
  [/^case_note_links$/, members()],
  [/^qimenAiChatMap$/, members(members(later, { history: joinChats }))],
  [/^aiInflightTasks$/, members()],
  [/^offline_action_queue$/, rows()],
  [/^(crowdfunding_orders|merchant_orders|merchant_products)$/, rows(members())],
  [/^cart$/, rows(members())],
  [/^caseSaveDraft:/, rows(later, 'chart')],
  [/^quming_result_shortlist$/, members(members(later, { names: rows(later, 'name') }))],
  // Which sets of a chart's parameters there are: one that is missing here would never be cleared away.
  [/_+index$/, rows()],
  // What is fetched twice does no harm.
  [
    /^record_sync_state$/,
    members(later, { revision: least, records: members(members()), deleted: members(members()) }),
  ],
  [/^open_record_deletions$/, members(texts)],
  [/^(record_source_imports_v1|unsent_cases)$/, texts],
  [/^record_source_mappings_v2$/, members(rows())],
  [/^joined_accounts$/, members()],
  [
    /^account_(legacy|guest)_claim_v1$/,
    members(later, { aliases: texts, importedKeys: texts, marks: members(), taken: members(texts) }),
  ],
]

export const joinOfKey = (key: string): Join | undefined => joins.find(([keys]) => keys.test(key))?.[1]
