/** The law wants it with every text that a language model wrote, wherever that text goes. */
export const aiMark = '内容由人工智能生成合成，仅供参考'

/** For what leaves the page: copied, exported, sent. */
export const withAiMark = (text: string): string => (text.trim() ? `${text.trimEnd()}\n\n${aiMark}` : text)
