import { isAwaitingModeration } from '@/ai';
import type { LocalMessage } from '@/model';
import type { OpenChat } from '../OpenChat';

/**
 * Returns the chat's messages without texts that have not passed moderation yet, since the role
 * must not see those.
 */
export const getModeratedMessages = ({ latest: chat }: OpenChat): LocalMessage[] =>
  chat.getView().messages.filter((message) => !isAwaitingModeration(message));
