export { storeUnaskedMessages } from './storeUnaskedMessages';
