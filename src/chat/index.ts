export { requestMicrophone } from './composer/voice/microphonePermission';
export { useGroupAvatarRefresh } from './group/avatar/useGroupAvatarRefresh';
export { preloadBubbleThemes } from './message/style/preloadBubbleThemes';
export { Chat } from './screen/Chat';
export { readFirstPage } from './session/reading/firstPage';
export { useUnsentTexts } from './session/sending/unsentTexts';
export { formatTranscriptText } from './summary';
