import { restBaseUrl } from './api-base'
import { callFunction, dispatchCloudCall } from './cloud-calls'
import { callServerAPI } from './rest-client'
import { clearToken, getToken, refreshAccessToken, setToken } from './tokens'
import { downloadBlob, downloadFile, request, uploadImage, uploadPicture, uploadVideo } from './transfers'

export type { ApiResult, HttpMethod, RestCallOptions } from './rest-client'

/** The server as the pages see it. No operation rejects: test for code 0, else show `msg`. */
export const apiClient = {
  callFunction,
  tryCallServerAPI: dispatchCloudCall,
  callServerAPI,
  request,
  uploadImage,
  uploadPicture,
  uploadVideo,
  downloadFile,
  downloadBlob,
  setToken,
  clearToken,
  getToken,
  refreshAccessToken,
  getApiBaseUrl: restBaseUrl,
  isCloudReady: () => true,
}
