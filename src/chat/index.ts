export { requestMicrophonePermission } from './composer/voice/microphonePermission';
export { useGroupAvatarRefresh } from './group/avatar/useGroupAvatarRefresh';
export { preloadBubbleThemes } from './message/style/preloadBubbleThemes';
export { Chat } from './screen/Chat';
export { preloadFirstPage } from './session/reading/preloadedPage';
export { useUnsentTexts } from './session/sending/unsentTexts';
export { formatTranscriptText } from './summary';
