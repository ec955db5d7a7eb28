const words: Record<string, string> = {
  1: '男',
  male: '男',
  乾造: '男',
  0: '女',
  2: '女',
  female: '女',
  坤造: '女',
}

/** Charts and records keep a number, "male", "乾造" or the word itself; "" when they say nothing. */
export function genderWord(value: unknown): string {
  const text = typeof value === 'string' || typeof value === 'number' ? String(value).trim() : ''
  return words[text] ?? text
}

/** Empty where nobody said. */
export function genderIfTold(told: unknown): '男' | '女' | '' {
  const word = genderWord(told)
  return word === '男' || word === '女' ? word : ''
}
