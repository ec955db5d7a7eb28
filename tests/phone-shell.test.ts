/*
 * Checks what ties the web app to its native shells without building them. The first tests read
 * the Android and iOS project files as text and compare them with package.json, and with a fixed
 * list of links, permissions and reasons. The last one runs a fixture app in a browser with
 * fakePhone put in before any script of the page: calls to plugins are noted in `window.asked` and
 * answered from a table, and the test sends events the other way with `window.tell`. fakePhone
 * runs in the page, so it can use nothing from this module.
 */
import { readFileSync } from 'node:fs'
import { expect, onTestFinished, test } from 'vitest'
import type {} from './fixture-app/main'
import { serveFixtureApp } from './support/fixture-app'
import { newPhone } from './support/phone'

/** The native projects can't be built on every machine: this finds what `npx cap sync` or a hand would have broken. */

const textOf = (path: string) => readFileSync(new URL(`../${path}`, import.meta.url), 'utf8')
const app = JSON.parse(textOf('package.json')) as { version: string; dependencies: Record<string, string> }
const plugins = Object.keys(app.dependencies)
  .filter((name) => /^@capacitor(-community)?\//.test(name) && name !== '@capacitor/core')
  .sort()

for (const project of ['android/capacitor.settings.gradle', 'ios/App/CapApp-SPM/Package.swift'])
  test(`${project} names the installed plugins and no others`, () => {
    const named = textOf(project).matchAll(/node_modules\/(@[\w-]+\/[\w-]+)/g)
    const found = new Set([...named].map(([, name]) => name))
    for (const platform of ['@capacitor/android', '@capacitor/ios']) found.delete(platform)
    expect([...found].sort()).toEqual(plugins)
  })

test('both projects have the version of the app', () => {
  expect(textOf('android/app/build.gradle')).toContain(`versionName "${app.version}"`)
  // The closing semicolon matters, as does the quote in the line above: without it version 1.4.5
  // would be found inside 1.4.52.
  expect(textOf('ios/App/App.xcodeproj/project.pbxproj')).toContain(`MARKETING_VERSION = ${app.version};`)
})

test('manifest and property list are sound, with the link scheme and no permission too many', async () => {
  const page = await (await newPhone()).newPage()
  const found = await page.evaluate(
    ([manifestText, listText]) => {
      const parse = (text: string) => {
        const xml = new DOMParser().parseFromString(text, 'application/xml')
        // DOMParser doesn't throw on broken XML, it returns a document with a parsererror element
        // in it. Unasked, a broken manifest would look like one with entries missing.
        if (xml.querySelector('parsererror')) throw new Error(xml.querySelector('parsererror')!.textContent)
        return xml
      }
      const manifest = parse(manifestText)
      // One entry for each element with the tag, null where the attribute is absent, so an element
      // too many shows up in the comparison.
      const all = (tag: string, name: string) =>
        [...manifest.querySelectorAll(tag)].map((each) => each.getAttribute(`android:${name}`))
      // Keys of the outermost dict alone; those of nested dicts, as in the URL types, would
      // otherwise be found as well.
      const keys = [...parse(listText).querySelectorAll('plist > dict > key')]
      // In a property list the value is the element that follows its key. For an array textContent
      // joins the texts of everything inside, which is enough to look for the scheme. A missing
      // key gives undefined, which below becomes an empty reason and so false.
      const valueOf = (name: string) =>
        keys.find((key) => key.textContent === name)?.nextElementSibling?.textContent
      // The wildcard in `*|name` is needed because the attribute has a namespace, and
      // querySelector can't resolve the prefix android. Permissions and actions are cut to their
      // last part: android.permission.INTERNET becomes INTERNET.
      return {
        scheme: all('data', 'scheme'),
        push: manifest
          .querySelector('meta-data[*|name="firebase_messaging_auto_init_enabled"]')
          ?.getAttribute('android:value'),
        apps: all('queries action', 'name').map((name) => name!.split('.').pop()),
        permissions: all('uses-permission', 'name').map((name) => name!.split('.').pop()),
        linksOnIphone: valueOf('CFBundleURLTypes')?.includes('quelvan'),
        // An iPhone ends an app that opens the camera or the photos without saying why.
        reasons: ['Camera', 'Microphone', 'PhotoLibrary', 'PhotoLibraryAdd'].map(
          (what) => (valueOf(`NS${what}UsageDescription`) ?? '').length > 0,
        ),
      }
    },
    [textOf('android/app/src/main/AndroidManifest.xml'), textOf('ios/App/App/Info.plist')] as const,
  )
  // toEqual takes the lists as a whole, so a permission that a plugin or a hand adds makes this
  // fail until it is listed here.
  expect(found).toEqual({
    scheme: ['quelvan'],
    // Nothing is fetched before the app's owner has agreed.
    push: 'false',
    // Else "拍照" opens the album.
    apps: ['IMAGE_CAPTURE'],
    permissions: ['INTERNET', 'ACCESS_NETWORK_STATE', 'POST_NOTIFICATIONS'],
    linksOnIphone: true,
    reasons: [true, true, true, true],
  })
})

declare global {
  interface Window {
    /** What the page asked of the phone's side, as "Plugin.method". */
    asked: string[]
    /** What it was told last about the clock above the page. */
    barStyle: string
    /** An event of the phone. */
    tell(name: string, event?: object): void
  }
}

/** Stands in for the phone's side of the bridge; the plugins' own code in the page is real. */
function fakePhone() {
  // The keys do double duty: they answer the calls and they tell the page, through PluginHeaders,
  // which methods exist. A new entry needs nothing else.
  const answers: Record<string, (options: never) => unknown> = {
    'App.getInfo': () => ({ version: '1.4.52', build: '202' }),
    'App.getLaunchUrl': () => ({ url: 'quelvan://share?id=1' }),
    'App.minimizeApp': () => undefined,
    'Device.getInfo': () => ({ operatingSystem: 'android', osVersion: '14', model: 'Phone' }),
    'SystemBars.setStyle': ({ style }: { style: string }) => void (window.barStyle = style),
    'Media.getAlbums': () => ({ albums }),
    'Media.createAlbum': ({ name }: { name: string }) => void albums.push({ name, identifier: '/own' }),
    'Media.savePhoto': ({ albumIdentifier, path }: { albumIdentifier: string; path: string }) => {
      // The phone starts with no album, so the page has to create its own and pass on the
      // identifier it then finds.
      if (albumIdentifier !== '/own') throw new Error('Album identifier required')
      // Neither the message nor the code contains "auth", so the word that the test expects has to
      // be added by the page's code.
      if (path.endsWith('forbidden.jpg'))
        throw Object.assign(new Error('user denied permission request'), { code: 'accessDenied' })
    },
    'Filesystem.writeFile': ({ path, data }: { path: string; data: string }) => {
      written.set(`file:///${path}`, data)
      return { uri: `file:///${path}` }
    },
    'Filesystem.deleteFile': ({ path }: { path: string }) => void written.delete(path),
  }
  const albums: { name: string; identifier: string }[] = []
  const written = new Map<string, string>()
  const listeners: Record<string, (event: object) => void> = {}
  // Every plugin gets these two besides its own methods. The rtype decides the way a call takes:
  // "callback" goes to nativeCallback, "promise" to nativePromise.
  const callbacks = ['addListener', 'removeListener'].map((name) => ({ name, rtype: 'callback' }))
  const plugins = new Set(Object.keys(answers).map((name) => name.split('.')[0]))
  window.asked = []
  // Throws if the page hasn't yet listened for the event. One listener is kept for a name, a later
  // one replaces it.
  window.tell = (name, event = {}) => listeners[name]!(event)
  Object.assign(window, {
    androidBridge: {},
    Capacitor: {
      isNativePlatform: () => true,
      getPlatform: () => 'android',
      // Turns a file into a data URL, so that the page can fetch what it wrote as base64 without
      // any file server.
      convertFileSrc: (path: string) => `data:image/jpeg;base64,${written.get(path)}`,
      PluginHeaders: [...plugins].map((name) => ({
        name,
        methods: [
          ...callbacks,
          ...Object.keys(answers)
            .filter((each) => each.startsWith(`${name}.`))
            .map((each) => ({ name: each.split('.')[1], rtype: 'promise' })),
        ],
      })),
      async nativePromise(plugin: string, method: string, options: never) {
        // Noted before it is answered, so a call without an entry in the table is seen too; that
        // one then rejects.
        window.asked.push(`${plugin}.${method}`)
        return answers[`${plugin}.${method}`]!(options)
      },
      async nativeCallback(
        _: string,
        __: string,
        { eventName }: { eventName: string },
        callback: () => void,
      ) {
        listeners[eventName] = callback
        return eventName
      },
    },
  })
}

test('in the shell: the back key, the link that opened the app, files and the album', async () => {
  const app = await serveFixtureApp()
  onTestFinished(() => app.close())
  const page = await (await newPhone()).newPage()
  // Has to come before goto: the Capacitor code in the page looks for the bridge as it loads.
  await page.addInitScript(fakePhone)
  await page.goto(app.url)
  await page.locator('.probe').waitFor()

  const told = await page.evaluate(async () => {
    const { files, pictures, runtime } = window.fixture
    const links: string[] = []
    // Registered when the app has long started, so the link that opened it must have been kept
    // until now.
    runtime.onOpenedWith((url) => links.push(url))
    // The bridge gives the build as the text '202'; the test expects the number.
    const code = await runtime.versionCode()
    const draft = await files.write('temp/a.txt', '甲')
    // The table has no rename, so moving has to make do with writing and deleting.
    const path = await files.move(draft, 'snapshot/a.txt')
    const saved = await pictures.saveToAlbum(path)
    const refusal = await pictures.saveToAlbum('file:///forbidden.jpg').catch((error: Error) => error.message)
    const text = await (await files.read(path)).text()
    return { code, path, text, saved, refusal, links, version: runtime.systemInfo().shellVersion }
  })
  expect(told).toEqual({
    code: 202,
    path: 'file:///snapshot/a.txt',
    text: '甲',
    saved: true,
    // Callers look for this word.
    refusal: expect.stringContaining('auth'),
    links: ['quelvan://share?id=1'],
    version: '1.4.52',
  })

  // The phone's name comes with it, so it waits for the consent.
  expect(await page.evaluate(() => window.asked)).not.toContain('Device.getInfo')

  // The clock stands on the phone's own ground, until the phone says that the page lies under it.
  const barStyle = () => page.evaluate(() => window.barStyle)
  await expect.poll(barStyle).toBe('DEFAULT')
  const phone = await page.context().newCDPSession(page)
  // A top inset of 24 tells the page that it lies under the clock. From then on the style follows
  // the theme colour: LIGHT at first, DARK once the colour below is set. The casts are there
  // because the types don't know this command.
  await phone.send('Emulation.setSafeAreaInsetsOverride' as never, { insets: { top: 24 } } as never)
  await expect.poll(barStyle).toBe('LIGHT')
  await page.evaluate(() => document.querySelector('[name=theme-color]')!.setAttribute('content', '#041c2b'))
  await expect.poll(barStyle).toBe('DARK')

  await page.evaluate(() => window.fixture.pages.open('/pages/a/a'))
  await page.locator('[data-route="pages/a/a"] .probe').waitFor()
  await page.evaluate(() => window.tell('backButton'))
  await page.locator('[data-route="pages/a/a"]').waitFor({ state: 'detached' })
  // The second page is gone by now, so the first press was used up on it. With nothing left to
  // close, the next one puts the app away.
  expect(await page.evaluate(() => window.asked)).not.toContain('App.minimizeApp')
  await page.evaluate(() => window.tell('backButton'))
  await expect.poll(() => page.evaluate(() => window.asked)).toContain('App.minimizeApp')
})
