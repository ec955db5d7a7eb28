/** What went wrong, for beside a button that says 重试 itself. */
export const withoutRetry = (words: string): string =>
  words.replace(/(网络?|登录)后重试。?$/, '$1').replace(/[，（]?(请|可)?(稍后|点击|点此)?重试[。）]?$/, '') ||
  words

/** For a line that is the button. */
export const retryLine = (words: string): string => `${withoutRetry(words)} · 点击重试`
