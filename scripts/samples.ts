import { addSamples, removeSamples } from '../server/community/samples.ts'
import { openOwnData } from './own-data.ts'

/** `npm run samples` puts in things to try the app with, `npm run samples -- off` takes them out. */
export async function samples([wanted]: string[]): Promise<void> {
  const { db } = openOwnData() ?? {}
  if (!db) return
  if (wanted === 'off')
    console.log((await removeSamples(db)) ? '示例内容已取出，有人买过的仍归买家。' : '没有示例内容。')
  else
    console.log(
      (await addSamples(db))
        ? '示例内容已放入，标题都以“【示例】”开头。取出：npm run samples -- off'
        : '示例内容已经在了。要换新的，先取出：npm run samples -- off',
    )
  db.close()
}
