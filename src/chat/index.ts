export { useGroupAvatarRefresh } from './group/avatar/useGroupAvatarRefresh';
export { readFirstPage } from './session/reading/firstPage';
export { Chat } from './screen/Chat';
export { useWaitingTexts } from './session/sending/waitingTexts';
