export { requestMicrophonePermission } from './composer/voice/microphonePermission';
export { useGroupAvatarAudit } from './group/avatar/useGroupAvatarAudit';
export { useGroupAvatarRefresh } from './group/avatar/useGroupAvatarRefresh';
export { preloadBubbleThemes } from './message/style/preloadBubbleThemes';
export { Chat } from './screen/Chat';
export { preloadNewestMessages } from './session/reading/preloadedMessages';
export { useUploadUnsentTexts } from './session/sending/unsentTexts';
export { formatTranscriptText } from './summary';
