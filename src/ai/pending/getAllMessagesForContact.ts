import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { getChatByIdSync_INTERNAL } from '@/store/migration';

/** A whole chat, oldest message first, from where it lives now. */
export const getAllMessagesForContact = async (chatId: string): Promise<LocalMessage[]> =>
  shouldUseDatabase(chatId)
    ? MessageRepository.getAllMessages(chatId)
    : getChatByIdSync_INTERNAL(chatId);
