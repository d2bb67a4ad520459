export { getServerChatId } from './getServerChatId';
export { getMessageSender, type Sender } from './getMessageSender';
