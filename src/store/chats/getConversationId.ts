import { getCidByChatId, getGroupByCid } from '@/core/state';

/**
 * Returns the id of the chat's conversation on the server, or undefined if the chat has no
 * conversation yet. Returns the id of a group chat unchanged, because groups use their conversation
 * id as the chat id.
 */
export const getConversationId = (chatId: string): string | undefined =>
  getCidByChatId(chatId) ?? getGroupByCid(chatId)?.cid;
