const waitMs = 2000

/**
 * Tries to open the phone's own app by a link such as quelvan://share?id=7, and answers whether it took over. A browser
 * doesn't say: the page then stands still or goes out of sight.
 */
export async function openByAppLink(link: string): Promise<boolean> {
  const frame = Object.assign(document.createElement('iframe'), { src: link, hidden: true })
  const begin = Date.now()
  document.body.append(frame)
  await new Promise((done) => setTimeout(done, waitMs))
  frame.remove()
  return document.hidden || Date.now() - begin > waitMs + 500
}
