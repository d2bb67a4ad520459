export { completeActions } from './completeActions';
export { startSessionWork, type SessionWork } from './sessionWork';
export { storeUnaskedMessages, type UnaskedMessage } from './storeUnaskedMessages';
