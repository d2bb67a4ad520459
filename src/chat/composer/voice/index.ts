export { VoiceInput } from './VoiceInput';
export { VoiceWarningBox, type VoiceWarningInfo } from './VoiceWarningBox';
export { VoiceWarningModal } from './VoiceWarningModal';
