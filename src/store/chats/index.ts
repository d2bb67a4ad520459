export { getConversationId } from './getConversationId';
export { getSender, type Sender } from './getSender';
