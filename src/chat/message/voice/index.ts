export { useDeleteVoice } from './useDeleteVoice';
export { VoiceMessage, type VoiceMessageProps } from './VoiceMessage';
export { VoiceMessagePlayer, type VoiceMessagePlayerProps } from './VoiceMessagePlayer';
