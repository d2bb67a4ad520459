import type { PrimitiveAtom } from 'jotai';
import { useEffect } from 'react';
import { useRemoteStickers } from '@/ai/stickers';
import { useAtom } from '@/core/state';
import type { LocalMessage, QuotedMessage } from '@/model';
import { buildQuotedMessage } from '@/store';
import type { ChatLayout } from './useChatLayout';

interface QuotingInput {
  chatId: string;
  /** The message that the user's next message quotes. */
  quote: PrimitiveAtom<QuotedMessage | null>;
  messages: LocalMessage[];
  isLoading: boolean;
  layout: ChatLayout;
}

/** How long the composer takes to grow when a quote is added, in milliseconds. */
const COMPOSER_RESIZE_MS = 320;

/** Returns functions that choose a message to quote in the user's next message. */
export function useQuotedMessage({ chatId, quote, messages, isLoading, layout }: QuotingInput) {
  const [quotedMessage, setQuotedMessage] = useAtom(quote);
  const { findRemoteSticker } = useRemoteStickers();

  const isQuoteDeleted =
    !isLoading && quotedMessage !== null && !messages.some(({ id }) => id === quotedMessage.id);
  useEffect(() => {
    if (isQuoteDeleted) setQuotedMessage(null);
  }, [isQuoteDeleted, setQuotedMessage]);

  const onQuote = (message: LocalMessage) => {
    setQuotedMessage(buildQuotedMessage({ chatId, message, findSticker: findRemoteSticker }));
    layout.composer.current?.focusInput();
    const scrollToEnd = () => void layout.list.current?.scrollToEnd({ animated: false });
    requestAnimationFrame(scrollToEnd);
    setTimeout(scrollToEnd, COMPOSER_RESIZE_MS);
  };

  return {
    quotedMessage,
    onClearQuote: () => setQuotedMessage(null),
    onQuote,
  };
}
