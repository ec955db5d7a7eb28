import { defineStore } from 'pinia'
import { isRecord, type JsonRecord } from '@contracts/read'
import { createLogger } from '@/utils/logger'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'

const contextKey = 'divination_current_context'
const contextMaxSize = 50 * 1024
const staleAfterMs = 10 * 60_000

const log = createLogger('divination')

const nothingCast = () => ({
  currentType: '',
  currentInput: null as JsonRecord | null,
  currentResult: null as JsonRecord | null,
  isSaved: false,
  savedRecordId: '',
  lastCalculatedAt: 0,
  isCalculating: false,
  calcError: '',
})

/**
 * The cast that the user is working on. Its input survives a restart, its result is computed again.
 * Nothing calls it yet.
 */
export const useDivinationStore = defineStore('divination', {
  state: nothingCast,
  getters: {
    hasResult: (state) => state.currentResult !== null && state.currentType !== '',
    /** What was asked, or who it is about. */
    currentSummary(state): string {
      if (!state.currentInput) return ''
      const { name, matter, occupy, question } = state.currentInput
      return String(name || matter || occupy || question || state.currentType)
    },
  },
  actions: {
    isResultStale(): boolean {
      return Date.now() - this.lastCalculatedAt > staleAfterMs
    },
    setCurrentInput(type: string, input: JsonRecord) {
      Object.assign(this, {
        currentType: type,
        currentInput: input,
        isSaved: false,
        savedRecordId: '',
        calcError: '',
      })
      this.storeContext()
    },
    startCalculating() {
      Object.assign(this, { isCalculating: true, calcError: '', currentResult: null })
    },
    setCurrentResult(type: string, result: JsonRecord) {
      Object.assign(this, {
        currentType: type || this.currentType,
        currentResult: result,
        lastCalculatedAt: Date.now(),
        isCalculating: false,
        calcError: '',
      })
      this.storeContext()
    },
    setCalcError(error: unknown) {
      const calcError = error instanceof Error ? error.message : String(error)
      Object.assign(this, { isCalculating: false, calcError, currentResult: null })
    },
    markAsSaved(recordId = '') {
      Object.assign(this, { isSaved: true, savedRecordId: recordId })
    },
    clearCurrent() {
      Object.assign(this, nothingCast())
    },
    restoreFromStorage() {
      const stored = safeGet<unknown>(contextKey)
      if (!isRecord(stored) || typeof stored.type !== 'string' || !isRecord(stored.input)) return
      this.currentType = stored.type
      this.currentInput = stored.input
      this.lastCalculatedAt = Number(stored.calculatedAt) || 0
    },
    storeContext() {
      if (!this.currentType || !this.currentInput) return
      const context = {
        type: this.currentType,
        input: this.currentInput,
        calculatedAt: this.lastCalculatedAt,
      }
      if (!safeSet(contextKey, context, { maxSize: contextMaxSize }))
        log.warn('[divination] cached input unavailable')
    },
  },
})
