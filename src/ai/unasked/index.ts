export { storeUnaskedMessages, type UnaskedMessage } from './storeUnaskedMessages';
