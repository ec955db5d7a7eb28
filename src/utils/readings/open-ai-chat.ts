import { pages } from '@/host/pages'
import type { AiChartType } from './ai-chat-types'

/** Opens the chat about the chart on the page, whose `getAiPanData` says what the model is told. */
export const openAiChat = (type: AiChartType): void => pages.open(`/pages/ai-chat/ai-chat?panType=${type}`)
