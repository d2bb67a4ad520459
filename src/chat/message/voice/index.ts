export { useDeleteVoice } from './useDeleteVoice';
export { VoiceMessage } from './VoiceMessage';
export { VoiceMessagePlayer } from './VoiceMessagePlayer';
