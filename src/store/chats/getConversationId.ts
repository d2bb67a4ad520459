import { getCidByChatId, getGroupByCid } from '@/core/state';

/**
 * Returns the id of the chat's conversation on the server, or undefined if there is none yet. The
 * messages of a group are stored under this id already.
 */
export const getConversationId = (chatId: string): string | undefined =>
  getCidByChatId(chatId) ?? getGroupByCid(chatId)?.cid;
