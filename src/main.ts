import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from './app.vue'
import { useLargerScreens } from './host/browser/larger-screens'
import { startPages } from './host/browser/pages'
import { storage } from './host/storage'
import { startWithConsent } from './launch/consent'
import { handleErrors } from './launch/errors'
import { orderModalButtons } from './launch/modal-order'
import { closeLeftPages, dropRepeatedNavigation, guardPages, openSharedCharts } from './launch/navigation'
import { offerNewVersion } from './launch/new-version'
import { completeRequests } from './launch/requests'
import { step } from './launch/steps'
import { tellOfUnsaved } from './launch/unsaved'
import { mergePageHooks } from './page-hooks'
import { pageSource } from './page-source'
import { useThemeStore } from './stores/theme'
import { useUserStore } from './stores/user'
import './styles/app.css'

async function launch(): Promise<void> {
  useLargerScreens()
  const app = createApp(App)
  handleErrors(app)
  mergePageHooks(app)
  app.use(createPinia())
  dropRepeatedNavigation()
  guardPages()
  closeLeftPages()
  completeRequests()
  orderModalButtons()
  offerNewVersion()
  tellOfUnsaved()
  // The first page's code comes while the storage loads.
  startPages(pageSource)
  openSharedCharts()
  await step('手机里保存的内容没有读出来', () => storage.ready())
  void step('Store初始化失败', () => {
    useUserStore().restoreFromStorage()
    useThemeStore().initTheme()
  })
  startWithConsent()
  app.mount('#app')
}

void launch()
