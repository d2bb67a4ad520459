export { getConversationId } from './getConversationId';
export { getMessageSender, type Sender } from './getMessageSender';
