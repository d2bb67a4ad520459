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
  /** The message that the user's next message quotes. */
  quote: PrimitiveAtom<QuotedMessage | null>;
  messages: LocalMessage[];
  isLoading: boolean;
  layout: ChatLayout;
}

/** Returns functions that choose a message to quote in the user's next message. */
export function useQuotedMessage({
  chatId,
  quote,
  messages,
  isLoading,
  layout,
}: QuotedMessageInput) {
  const [quotedMessage, setQuotedMessage] = useAtom(quote);
  const { findRemoteSticker } = useRemoteStickers();

  // Remove the quote if its message is not loaded any more, which usually means that it was
  // deleted. Quotes of old messages are also removed when the chat is opened again, because only
  // the newest messages are loaded then.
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
