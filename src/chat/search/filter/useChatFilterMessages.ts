import { useMemo } from 'react';
import { MessageRepository } from '@/store/messages';
import { getChatGiftRecords } from '../content/giftRecords';
import type { SearchSource } from '../data/SearchResultLoader';
import { reportSearchFailure } from '../data/reportSearchFailure';
import { useFocusedMessagePages } from '../data/useFocusedMessagePages';

export type GiftOrTransferKind = 'transfer' | 'gift';

const createGiftSource = (chatId: string): Pick<SearchSource, 'load' | 'countRows'> => ({
  load: (cursor) => MessageRepository.getGiftMessages(chatId, { cursor }),
  // A gift that was sent and opened has two messages, but only one row.
  countRows: (messages) => getChatGiftRecords(messages).length,
});

/**
 * Loads all messages about transfers in a single page. The status of a transfer depends on several
 * messages, which could otherwise be on different pages.
 */
const createTransferSource = (chatId: string): Pick<SearchSource, 'load'> => ({
  load: async () => ({
    messages: await MessageRepository.getVisibleTransferMessages(chatId),
    hasMore: false,
  }),
});

/** Loads the messages about transfers or gifts each time the screen gains focus. */
export function useChatFilterMessages(chatId: string, type: GiftOrTransferKind) {
  const source = useMemo(
    (): SearchSource => ({
      ...(type === 'gift' ? createGiftSource(chatId) : createTransferSource(chatId)),
      onFailure(error, isFirstPage) {
        const operation = isFirstPage ? 'loadFilterMessages' : 'loadMoreFilterMessages';
        reportSearchFailure(error, operation, chatId);
      },
    }),
    [chatId, type],
  );
  return useFocusedMessagePages(source);
}
