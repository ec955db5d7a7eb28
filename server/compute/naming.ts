import type { NamingCombineRequest, NamingPageAnswer } from '../../contracts/naming/proposals.ts'
import { asRecord, type JsonRecord } from '../../contracts/read.ts'
import type { Sparse } from '../../contracts/shape.ts'
import { actionIn, badField, type Compute } from '../frame/call.ts'
import { industryGroups, namesForBrand } from '../methods/naming/brand-names.ts'
import { candidateOf } from '../methods/naming/candidate.ts'
import { readChars } from '../methods/naming/name.ts'
import { judgeBirth, needsOf } from '../methods/naming/needs.ts'
import { combineNames, maxPick, pickGroups } from '../methods/naming/picker.ts'
import { namesFromPoems } from '../methods/naming/poem-names.ts'
import { namesForChild, type Bearer } from '../methods/naming/proposals.ts'
import { namesForStage } from '../methods/naming/stage-names.ts'
import { profileOf } from '../methods/naming/zodiac-profile.ts'
import { animalOf, rulesOf, sixHarms } from '../methods/naming/zodiac.ts'

const textIn = (input: JsonRecord, name: string): string =>
  typeof input[name] === 'string' ? input[name].trim() : ''

function readBearer(input: JsonRecord): Bearer & { isMale: boolean } {
  const surname = textIn(input, 'surname')
  if (!surname || surname.length > 4) throw badField('姓氏')
  const isMale = Number(input.gender) !== 2
  return { surname: readChars(surname), judged: judgeBirth(asRecord(input.basic, 'basic'), isMale), isMale }
}

const mostNames = 50

function proposals(input: JsonRecord): Sparse<NamingPageAnswer> {
  const bearer = readBearer(input)
  const { judged, isMale } = bearer
  const category = textIn(input, 'category')
  const count = Math.min(mostNames, Math.max(1, Math.floor(Number(input.count)) || mostNames))
  const branch = judged.pillars.year[1]!
  const common = {
    shengxiao: animalOf(branch),
    xiyongResult: needsOf(judged),
    zodiacRules: rulesOf(branch),
    zodiacProfile: profileOf(branch, isMale),
    liuhaiGejue: sixHarms,
  }
  if (category === 'baby-boy' || category === 'baby-girl') {
    const isBoy = category === 'baby-boy'
    return {
      ...common,
      nameList: namesForChild(bearer, isBoy, count).map((name) => candidateOf(name, judged)),
      poetryList: namesFromPoems(bearer, isBoy ? 1 : 2),
    }
  }
  if (category === 'stage-name') {
    const asked = { originalName: textIn(input, 'originalName'), style: textIn(input, 'stageNameStyle') }
    return {
      ...common,
      nameList: namesForStage(bearer, asked, count).map((name) =>
        candidateOf(name, judged, { isWhole: true }),
      ),
      poetryList: namesFromPoems(bearer, isMale ? 1 : 2, { isWhole: true }),
    }
  }
  const asked = {
    industry: textIn(input, 'industry'),
    tone: textIn(input, 'brandTone'),
    isBrand: category === 'brand' || category === 'trademark',
  }
  return {
    ...common,
    nameList: namesForBrand(bearer, asked, count).map((name) => candidateOf(name, judged)),
    poetryList: namesFromPoems({ ...bearer, surname: [] }, 0),
  }
}

function readPicks(input: JsonRecord, name: keyof NamingCombineRequest): string[] {
  const picks = input[name] ?? []
  if (!Array.isArray(picks) || picks.length > maxPick) throw badField('所选的字')
  if (!picks.every((char) => typeof char === 'string' && [...char].length === 1)) throw badField('所选的字')
  return [...new Set(picks as string[])]
}

const actions: Record<string, (input: JsonRecord) => unknown> = {
  meta: () => ({ industryGroups }),
  page: proposals,
  xuanzi(input) {
    const { judged, isMale } = readBearer(input)
    return pickGroups(judged, isMale ? 1 : 2)
  },
  combine(input) {
    const seconds = readPicks(input, 'ming2')
    if (!seconds.length) throw badField('所选的字', '不能为空')
    return { names: combineNames(readBearer(input), seconds, readPicks(input, 'ming3')) }
  },
}

/** 取名. */
export const compute: Compute = (input) => actions[actionIn(input, actions, '请求')]!(input)
