export { getSummary, type SummaryResult } from './getSummary';
export {
  formatTranscriptText,
  getVoiceChatSummary,
  type TranscriptItem,
} from './getVoiceChatSummary';
export { useSummary } from './useSummary';
export { getVoiceChatSummaryPrompt, type VoiceCallDetails } from './voiceChatSummaryPrompt';
