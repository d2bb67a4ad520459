export { useDeleteVoiceMessage } from './useDeleteVoiceMessage';
export { VoiceMessage } from './VoiceMessage';
export { VoiceMessagePlayer } from './VoiceMessagePlayer';
