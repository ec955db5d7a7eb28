/** Proxies answer these themselves, without a word that anybody understands, while the server starts anew. */
export const gatewayWords = (status: number): string | undefined =>
  [502, 503, 504].includes(status) ? '服务正在更新，请稍后重试' : undefined
