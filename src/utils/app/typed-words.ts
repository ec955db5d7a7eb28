import type { OpenPage } from '@/host/pages'
import type { ResultFolder } from './route-table'

/**
 * Where each page holds the words that somebody typed to ask about, or null where none are. The frame around the pages
 * hears them, so that who needs help reads that and no chart.
 */
const typedWords: Record<ResultFolder, string | null> & Record<string, string | null | undefined> = {
  'qimen-result': 'matter',
  'qimen-chuantong-result': 'matter',
  'taigong-qimen-result': 'matter',
  'qimen-shanxiang-result': 'matter',
  'feigong-xiaoqimen-result': 'matter',
  'liuren-result': 'matter',
  'liuyao-result': 'occupy',
  'meihua-result': 'matter',
  'jinkue-result': 'matter',
  'sanshi-result': 'currentParams.question',
  'yapai-result': 'question',
  'lingqijing-result': 'meta.matter',
  'yuzhishu-result': 'matter',
  'yicuojin-result': 'matter',
  'tuting-result': 'matter',
  'geomancy-result': 'matter',
  'tarot-result': 'question',
  'lenormand-result': 'question',
  'jieyou-result': 'record.question',
  'jieyou-pans': 'bundle.question',
  'shenshu-result': 'payload.matter',
  wuxing: 'matter',
  yapai: 'question',
  'tarot-draw': 'question',
  'lenormand-draw': 'question',
  yicuojin: 'asked',
  divination: 'asked',
  qiazhi: 'matter',
  'ai-chat': 'asked',
  'qimen-ai': 'asked',
  'ai-record-detail': 'asked',
  'note-ai': 'asked',
  'share-view': 'asked',
  'case-detail': 'caseData.matter',
  'bazi-result': null,
  'canping-result': null,
  'dadingshu-result': null,
  'harmonic-result': null,
  'heluo-lisu-result': null,
  'mbti-result': null,
  'personality-result': null,
  'quming-result': null,
  'sukuyo-match-result': null,
  'sukuyo-result': null,
  'suzhan-result': null,
  'tieban-result': null,
  'tongshefa-result': null,
  'ziwei-result': null,
}

/** "" while there are none. */
export function wordsTypedOn({ route, vm }: Pick<OpenPage, 'route' | 'vm'>): string {
  const path = typedWords[route.split('/').at(-1)!]
  if (!path) return ''
  const inside = (value: unknown, name: string) =>
    (value as Record<string, unknown> | null | undefined)?.[name]
  return String(path.split('.').reduce<unknown>(inside, vm) ?? '').trim()
}
