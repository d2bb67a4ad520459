import { getCidByChatId, getGroupByCid } from '@/core/state';

/** The server's conversation that a chat belongs to. A group's chat bears the id of its own. */
export const getConversationId = (chatId: string): string | undefined =>
  getCidByChatId(chatId) ?? getGroupByCid(chatId)?.cid;
