/** The first sentence of a question, as far as there is room. */
export function aiRecordTitle(text: unknown, length = 30): string {
  const question = String(text ?? '').trim()
  const sentence = question.split(/[。？！?!；;\n]/)[0]!.trim() || question
  return sentence.length > length ? `${sentence.slice(0, length)}…` : sentence
}
