import { provinceCityTable, shortProvinceName } from '@contracts/places/city-table'

/** What stands in the papers of people who were born there, and the place as it is called today. */
const formerNames: Record<string, string> = {
  北平: '北京',
  崇文: '北京东城',
  宣武: '北京西城',
  塘沽: '天津滨海新区',
  汉沽: '天津滨海新区',
  卢湾: '上海黄浦',
  南市: '上海黄浦',
  闸北: '上海静安',
  南汇: '上海浦东新区',
  川沙: '上海浦东新区',
  万县: '重庆万州',
  襄樊: '湖北襄阳',
  沙市: '湖北荆州',
  荆沙: '湖北荆州',
  蒲圻: '湖北赤壁',
  大庸: '湖南张家界',
  徽州: '安徽黄山',
  滁县: '安徽滁州',
  宿县: '安徽宿州',
  吴县: '江苏苏州',
  锦西: '辽宁葫芦岛',
  奉天: '辽宁沈阳',
  浑江: '吉林白山',
  归绥: '内蒙古呼和浩特',
  迪化: '新疆乌鲁木齐',
  米泉: '新疆乌鲁木齐',
  灌县: '四川都江堰',
  崇庆: '四川崇州',
  达县: '四川达州',
  思茅: '云南普洱',
  中甸: '云南香格里拉',
  路南: '云南石林',
  通什: '海南五指山',
}

export const formerlyNamed = Object.keys(formerNames)

const provinces = new Set(
  provinceCityTable.flatMap(({ province }) => [province, shortProvinceName(province)]),
)

/** The place that a text without blanks names, by its present name: 湖北省襄阳市 of 襄樊市 and of 湖北襄樊. */
export function withPresentName(text: string): string {
  for (const [former, present] of Object.entries(formerNames)) {
    const at = text.indexOf(former)
    const isNamed = at === 0 || (at > 0 && provinces.has(text.slice(0, at)))
    if (isNamed && /^(市|县|区|地区)?$/.test(text.slice(at + former.length))) return present
  }
  return text
}
