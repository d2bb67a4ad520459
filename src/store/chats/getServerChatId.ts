import { getCidByChatId, getGroupByCid } from '@/core/state';

/**
 * Returns the id of the chat's conversation on the server, or undefined if the chat has no
 * conversation yet. For a group, `chatId` is already that id.
 */
export const getServerChatId = (chatId: string): string | undefined =>
  getCidByChatId(chatId) ?? getGroupByCid(chatId)?.cid;
