import { defineStore } from 'pinia'
import {
  applyDarkMode,
  selectTheme,
  storedDarkMode,
  storedThemeIndex,
  themeAt,
  themeState,
  type ThemeOption,
} from '@/utils/app/theme'

/** The theme for those who watch stores. The values are those of `themeState`. */
export const useThemeStore = defineStore('theme', {
  getters: {
    currentTheme: () => themeState.themeClass,
    themeClass: () => themeState.themeClass,
    themeIndex: () => themeState.themeIndex,
    isDarkMode: () => themeState.darkMode,
    currentThemeOption: (): ThemeOption => themeAt(themeState.themeIndex),
  },
  actions: {
    /** At launch: what was chosen before, without storing or announcing it again. */
    initTheme() {
      const quietly = { persist: false, emit: false }
      applyDarkMode(storedDarkMode(), quietly)
      selectTheme(storedThemeIndex(), quietly)
    },
    setTheme: (index: number) => selectTheme(index),
    toggleDarkMode: () => applyDarkMode(),
  },
})
