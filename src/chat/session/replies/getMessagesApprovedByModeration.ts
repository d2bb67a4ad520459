import { isAwaitingModeration } from '@/ai';
import type { LocalMessage } from '@/model';
import type { ChatController } from '../ChatController';

/**
 * Returns the chat's messages, except texts that have not passed moderation yet. The role must not
 * read these texts.
 */
export const getMessagesApprovedByModeration = (chat: ChatController): LocalMessage[] =>
  chat.topmost.getView().messages.filter((message) => !isAwaitingModeration(message));
