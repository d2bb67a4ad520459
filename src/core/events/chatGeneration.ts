const generations = new Map<string, number>();

/** How often a chat was cleared in this process. Work that has read it before ends without a trace. */
export const getChatGeneration = (chatId: string): number => generations.get(chatId) ?? 0;

/** Only the clearing of a chat calls this, before it removes anything. */
export const invalidateChatGeneration = (chatId: string): void =>
  void generations.set(chatId, getChatGeneration(chatId) + 1);
