/*
 * Supplies the messages for the transfer and gift filters of a chat. The type selects a source,
 * which is combined with failure reporting and passed to the shared paging hook. The source is
 * memoised, so it changes only with the chat or the type.
 */
import { useMemo } from 'react';
import { MessageRepository } from '@/store/messages';
import { getChatGiftRecords } from '../content/giftRecords';
import type { MessageSource } from './MessagePages';
import { reportSearchFailure } from './reportSearchFailure';
import { useFocusedMessagePages } from './useFocusedMessagePages';

type ChatFilterType = 'transfer' | 'gift';

const getGifts = (chatId: string): Pick<MessageSource, 'load' | 'countRows'> => ({
  load: (cursor) => MessageRepository.getGiftMessages(chatId, { cursor }),
  // Counts gift records, not messages, because a page can bring messages without adding a record.
  countRows: (messages) => getChatGiftRecords(messages).length,
});

/** All at once, as only all messages about a transfer tell where it stands. */
const getTransfers = (chatId: string): Pick<MessageSource, 'load' | 'countRows'> => ({
  // Ignores the cursor, and hasMore is false, so no second page is requested.
  load: async () => ({
    messages: await MessageRepository.getVisibleTransferMessages(chatId),
    hasMore: false,
  }),
  countRows: (messages) => messages.length,
});

export const useChatFilterMessages = (chatId: string, type: ChatFilterType) =>
  useFocusedMessagePages(
    useMemo(
      () => ({
        ...(type === 'gift' ? getGifts(chatId) : getTransfers(chatId)),
        onFailure: (error, isFirstPage) =>
          reportSearchFailure(
            error,
            isFirstPage ? 'loadFilterMessages' : 'loadMoreFilterMessages',
            chatId,
          ),
      }),
      [chatId, type],
    ),
  );
