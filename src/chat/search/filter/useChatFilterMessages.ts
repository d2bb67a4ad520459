import { useMemo } from 'react';
import { MessageRepository } from '@/store/messages';
import { getChatGiftRecords } from '../content/giftRecords';
import type { MessagePageLoader } from '../data/SearchResultLoader';
import { reportSearchFailure } from '../data/reportSearchFailure';
import { useFocusedMessagePages } from '../data/useFocusedMessagePages';

export type GiftOrTransferKind = 'transfer' | 'gift';

type GiftOrTransferMessageLoader = Pick<MessagePageLoader, 'load' | 'countRows'>;

const createGiftMessageLoader = (chatId: string): GiftOrTransferMessageLoader => ({
  load: (cursor) => MessageRepository.getGiftMessages(chatId, { cursor }),
  // A gift that was sent and opened has two messages, but only one row.
  countRows: (messages) => getChatGiftRecords(messages).length,
});

/**
 * Loads all messages about transfers in a single page. The status of a transfer depends on several
 * messages, which could otherwise be on different pages.
 */
const createTransferMessageLoader = (chatId: string): GiftOrTransferMessageLoader => ({
  load: async () => ({
    messages: await MessageRepository.getVisibleTransferMessages(chatId),
    hasMore: false,
  }),
  countRows: (messages) => messages.length,
});

/** Loads the transfers or the gifts of a chat each time the screen gains focus. */
export function useChatFilterMessages(chatId: string, type: GiftOrTransferKind) {
  // With a new `source` in each render, `useFocusedMessagePages` would load the messages
  // repeatedly.
  const source = useMemo(
    () => ({
      ...(type === 'gift' ? createGiftMessageLoader(chatId) : createTransferMessageLoader(chatId)),
      onFailure(error: unknown, isFirstPage: boolean) {
        const operation = isFirstPage ? 'loadFilterMessages' : 'loadMoreFilterMessages';
        reportSearchFailure(error, operation, chatId);
      },
    }),
    [chatId, type],
  );
  return useFocusedMessagePages(source);
}
