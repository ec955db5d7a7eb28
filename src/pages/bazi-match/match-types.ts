export const matchTypes = [
  { value: 'zonghe', icon: 'nav-chart', name: '综合配对' },
  { value: 'hunpei', icon: 'rings', name: '合婚' },
  { value: 'hezuo', icon: 'mbti', name: '合作' },
  { value: 'hehuo', icon: 'briefcase', name: '合伙' },
] as const

export type MatchType = (typeof matchTypes)[number]['value']

export const readMatchType = (text = ''): MatchType =>
  (matchTypes.find(({ value }) => value === text) ?? matchTypes[0]).value

export const matchTypeName = (type: MatchType): string => matchTypes.find(({ value }) => value === type)!.name
