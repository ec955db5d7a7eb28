import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import Components from 'unplugin-vue-components/vite'
import { existsSync, readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { defineConfig, type Plugin } from 'vite'
import { gapsOnOldPhones } from './scripts/old-gaps.ts'
import { licences } from './scripts/licences.ts'
import { readableOnOldPhones } from './scripts/old-phones.ts'

const at = (path: string) => fileURLToPath(new URL(path, import.meta.url))

export const alias = { '@': at('./src'), '@contracts': at('./contracts') }

const libraries = /node_modules[\\/](vue|@vue|pinia|vant|@vant)[\\/]/

const vantStyles = readdirSync(at('./node_modules/vant/es'))
  .filter((name) => existsSync(at(`./node_modules/vant/es/${name}/style/index.mjs`)))
  .map((name) => `vant/es/${name}/style/index`)

/**
 * Most starts open the home page. Its code then comes along with the app's own, not after it; a start on another page
 * brings the list of pages in its place.
 */
const preloadFirstPage: Plugin = {
  name: 'preload-first-page',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle = {} }) {
      const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
      /** With all that its parts need in turn: what is left out comes a whole round trip later. */
      const linksTo = (source: RegExp) => {
        const needed = new Set(chunks.filter(({ moduleIds }) => moduleIds.some((id) => source.test(id))))
        for (const { imports } of needed)
          for (const chunk of chunks) if (imports.includes(chunk.fileName)) needed.add(chunk)
        const styles = [...needed].flatMap(({ viteMetadata }) => [...(viteMetadata?.importedCss ?? [])])
        return [
          ...[...needed].map(({ fileName }) => ({ rel: 'modulepreload', href: fileName })),
          ...styles.map((href) => ({ rel: 'preload', as: 'style', href })),
        ].filter(({ href }) => !html.includes(href))
      }
      const [home, others] = [/\/pages\/index\/index\.vue/, /\/page-files\.ts/].map(linksTo)
      const script =
        `for(const link of location.hash.length<3?${JSON.stringify(home)}:${JSON.stringify(others)})` +
        `document.head.append(Object.assign(document.createElement('link'),{crossOrigin:''},link))`
      // Before the styles: a script that follows them waits until they are there.
      return [{ tag: 'script', children: script, injectTo: 'head-prepend' }]
    },
  },
}

export default defineConfig({
  // Relative addresses let one build serve the root, the /h5/ share host and the phone shell.
  base: './',
  plugins: [
    vue(),
    Components({ dts: false, dirs: [], resolvers: [VantResolver()] }),
    preloadFirstPage,
    readableOnOldPhones,
    gapsOnOldPhones,
    licences,
  ],
  resolve: { alias },
  // Each developer's server keeps its own cache, so that several can run beside each other.
  cacheDir: process.env.VITE_CACHE ?? '.cache/vite',
  // Without this the first Vant component of a page reloads the whole app in development.
  optimizeDeps: { include: ['vant/es', ...vantStyles] },
  // Pictures, test data and builds come and go while the server runs.
  server: { watch: { ignored: ['**/.cache/**', '**/.data/**', '**/dist/**'] } },
  build: {
    target: 'es2020',
    chunkSizeWarningLimit: 700,
    rolldownOptions: {
      // It warns of slow plugins on a busy machine.
      checks: { bundlerTimings: false },
      output: {
        codeSplitting: {
          groups: [
            // What the first screen needs, apart from the widgets that only later pages show.
            { name: 'vendor', test: libraries, tags: ['$initial'], priority: 2 },
            { name: 'app', tags: ['$initial'], priority: 1 },
            // With all that it needs: other pages need most of that too, and each file more costs a start.
            { name: 'home', test: /[\\/]pages[\\/]index[\\/]/, priority: 1 },
            // What twenty pages or more use is one file: each further one would cost a page some of its first second.
            { name: 'common', test: /[\\/](src|contracts)[\\/]/, minShareCount: 20 },
            {
              name: 'forms',
              test: /src[\\/](components[\\/](form|moments|people[\\/](?!region))|mixins[\\/](birth-form|cast-moment))/,
              minShareCount: 4,
            },
            { name: 'plates', test: /qimen/, minShareCount: 5 },
          ],
        },
      },
    },
  },
})
