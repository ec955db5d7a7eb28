import { defineStore } from 'pinia'
import { initNetworkGuard, networkState, retryOfflineQueue } from '@/services/api/network-guard'

/** The device's connection, for pages that watch it. Nothing calls it yet. */
export const useNetworkStore = defineStore('network', {
  getters: {
    isOnline: () => networkState.online,
    networkType: () => networkState.networkType,
    lastOnlineTime: () => networkState.lastOnlineTime,
    lastOfflineTime: () => networkState.lastOfflineTime,
    pendingActionCount: () => networkState.pendingActions,
    isWifi: () => networkState.networkType === 'wifi',
    hasOfflinePending: () => !networkState.online && networkState.pendingActions > 0,
  },
  actions: {
    initNetworkMonitor: () => initNetworkGuard(),
    retryOfflineQueue,
  },
})
