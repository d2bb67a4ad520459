import { isAwaitingModeration } from '@/ai';
import type { LocalMessage } from '@/model';
import type { OpenChat } from '../OpenChat';

/**
 * Returns the chat's messages, except texts that have not passed moderation yet. The role must not
 * read these texts.
 */
export const getApprovedMessages = (chat: OpenChat): LocalMessage[] =>
  chat.latest.getView().messages.filter((message) => !isAwaitingModeration(message));
