import type { PrimitiveAtom } from 'jotai';
import { useEffect } from 'react';
import { useRemoteStickers } from '@/ai/stickers';
import { useAtom } from '@/core/state';
import type { LocalMessage, QuotedMessage } from '@/model';
import { buildQuotedMessage } from '@/store';
import { scrollDuringQuoteResize } from '../../composer/scrollDuringQuoteResize';
import type { ChatLayout } from './useChatLayout';

interface QuotedMessageInput {
  chatId: string;
  /** The message that the user has chosen to quote in the next message. */
  quote: PrimitiveAtom<QuotedMessage | null>;
  messages: LocalMessage[];
  isLoading: boolean;
  layout: ChatLayout;
}

/**
 * Lets the user quote a message in the next message. Removes the quote if the quoted message is
 * deleted.
 */
export function useQuotedMessage({
  chatId,
  quote,
  messages,
  isLoading,
  layout,
}: QuotedMessageInput) {
  const [quotedMessage, setQuotedMessage] = useAtom(quote);
  const { findRemoteSticker } = useRemoteStickers();

  // Remove the quote if the quoted message is no longer in the list, usually because it was
  // deleted.
  const isQuoteUnloaded =
    !isLoading && quotedMessage !== null && !messages.some(({ id }) => id === quotedMessage.id);
  useEffect(() => {
    if (isQuoteUnloaded) setQuotedMessage(null);
  }, [isQuoteUnloaded, setQuotedMessage]);

  const onQuote = (message: LocalMessage) => {
    setQuotedMessage(buildQuotedMessage({ chatId, message, findSticker: findRemoteSticker }));
    layout.composer.current?.focusInput();
    scrollDuringQuoteResize(() => void layout.list.current?.scrollToEnd({ animated: false }));
  };

  return {
    quotedMessage: isQuoteUnloaded ? null : quotedMessage,
    onClearQuote: () => setQuotedMessage(null),
    onQuote,
  };
}
