import { getCidByChatId, getGroupByCid } from '@/core/state';

/**
 * Returns the id of the chat's conversation on the server, or undefined if there is none yet. A
 * group's messages are stored under this id, so it is returned unchanged.
 */
export const getConversationId = (chatId: string): string | undefined =>
  getCidByChatId(chatId) ?? getGroupByCid(chatId)?.cid;
