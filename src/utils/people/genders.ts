/** What a form offers. Some charts are asked for by numbers, others by words. */
export const genderNumbers = [
  { label: '男', value: 1 },
  { label: '女', value: 2 },
]
export const genderWords = [
  { label: '男', value: 'male' as const },
  { label: '女', value: 'female' as const },
]
