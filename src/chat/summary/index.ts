export { formatTranscriptText, type TranscriptItem } from './formatTranscriptText';
export { getSummary, type SummaryResult } from './getSummary';
export { getVoiceChatSummary } from './getVoiceChatSummary';
export { useSummary } from './useSummary';
export { getVoiceChatSummaryPrompt, type VoiceChat } from './voiceChatSummaryPrompt';
