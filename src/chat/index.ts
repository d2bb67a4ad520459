export { readFirstPage } from './session/firstPage';
export { Chat } from './screen/Chat';
export { useWaitingTexts } from './session/waitingTexts';
