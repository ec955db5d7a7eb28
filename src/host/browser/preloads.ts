/**
 * WebKit remembers that a file that was to be loaded ahead didn't come. It never asks for that file again, not even after
 * a reload, and whatever needs it fails for good, until somebody fetches the file.
 */
let fetching = Promise.resolve(false)

/** After a failure: whether all files that were to be loaded ahead are there now, so that another try makes sense. */
export const missingFilesCame = (): Promise<boolean> => fetching

export function watchPreloads(): void {
  window.addEventListener('vite:preloadError', () => {
    fetchAll()
    window.addEventListener('online', fetchAll, { once: true })
  })
}

function fetchAll(): void {
  const links = [...document.querySelectorAll<HTMLLinkElement>('link[rel=modulepreload]')]
  fetching = Promise.all(links.map(({ href }) => comes(href))).then(
    (answers) => answers.every(Boolean),
    () => false,
  )
}

async function comes(address: string): Promise<boolean> {
  const answer = await fetch(address)
  // To its end, or it would keep its connection from the others.
  await answer.blob()
  return answer.ok
}
