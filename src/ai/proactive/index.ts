export { storeProactiveMessages } from './storeProactiveMessages';
