export { Chat } from './screen/Chat';
