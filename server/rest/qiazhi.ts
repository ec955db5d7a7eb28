import type { NyrsResult, NyrsTopics } from '../../contracts/qiazhi.ts'
import { isRecord, record, text, type JsonRecord } from '../../contracts/read.ts'
import type { Sparse } from '../../contracts/shape.ts'
import { pillarPosition } from '../calendar/ganzhi.ts'
import { readMoment } from '../calendar/moment.ts'
import { fourPillars, type FourPillars } from '../calendar/pillars.ts'
import { badField, chart } from '../frame/call.ts'
import { judgeTopic } from '../methods/qiazhi/judge-topic.ts'
import { fourTimesPalace } from '../methods/qiazhi/life-palace.ts'
import { readPalmMoment } from '../methods/qiazhi/moment.ts'
import { castThreePlates } from '../methods/qiazhi/three-plates.ts'
import { topicGroups, topics } from '../methods/qiazhi/topics.ts'

function readPillars(body: JsonRecord): FourPillars {
  if (isRecord(body.date)) return fourPillars(readMoment(body.date))
  const given = record(body, 'sizhu')
  const pillar = (name: string) => {
    const signs = record(given, name)
    const read = text(signs, 'gan') + text(signs, 'zhi')
    if (pillarPosition(read) < 0) throw badField('四柱')
    return read
  }
  return { year: pillar('year'), month: pillar('month'), day: pillar('day'), hour: pillar('hour') }
}

/** 年月日时法: one question about the moment of a cast. */
function answerTopic(body: JsonRecord): Sparse<NyrsResult> {
  const topic = topics.find(({ key }) => key === body.topic)
  if (!topic) throw badField('事项')
  const base = fourTimesPalace(readPalmMoment(body), body.gender !== 'female')
  return judgeTopic(readPillars(body), base, topic, topic.forOthers ? text(body, 'subject', '') : '')
}

const offered: NyrsTopics = {
  TOPICS: topics.map(({ key, name, group, forOthers }) => ({
    key,
    name: `占${name}`,
    group,
    subjectSwitch: forOthers,
  })),
  TOPIC_GROUPS: topicGroups,
}

export const routes = [
  chart('GET', '/paipan/nianyuerishi-options', () => offered),
  chart('POST', '/paipan/nianyuerishi', ({ body }) => answerTopic(body)),
  chart('POST', '/paipan/qiazhi-kangshi', ({ body }) =>
    castThreePlates(readMoment(body), body.gender !== 'female'),
  ),
]
