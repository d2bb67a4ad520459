import type { PrimitiveAtom } from 'jotai';
import { useEffect } from 'react';
import { useRemoteStickers } from '@/ai/stickers';
import { useAtom } from '@/core/state';
import type { LocalMessage, QuotedMessage } from '@/model';
import { buildQuotedMessage } from '@/store';
import type { ChatDock } from './useChatDock';

interface QuotingInput {
  chatId: string;
  /** The message that the next one quotes. */
  quote: PrimitiveAtom<QuotedMessage | null>;
  messages: LocalMessage[];
  isLoading: boolean;
  dock: ChatDock;
}

/** After this delay, the composer has grown to show the quote. */
const QUOTE_SHOWN_MS = 320;

/** Lets the user quote a message in the next one. */
export function useQuoting({ chatId, quote, messages, isLoading, dock }: QuotingInput) {
  const [quotedMessage, setQuotedMessage] = useAtom(quote);
  const { findRemoteSticker } = useRemoteStickers();

  const isQuoteDeleted =
    !isLoading && quotedMessage !== null && !messages.some(({ id }) => id === quotedMessage.id);
  useEffect(() => {
    if (isQuoteDeleted) setQuotedMessage(null);
  }, [isQuoteDeleted, setQuotedMessage]);

  const onQuote = (message: LocalMessage) => {
    setQuotedMessage(buildQuotedMessage({ chatId, message, findSticker: findRemoteSticker }));
    dock.composer.current?.focusInput();
    const scrollToEnd = () => void dock.list.current?.scrollToEnd({ animated: false });
    requestAnimationFrame(scrollToEnd);
    setTimeout(scrollToEnd, QUOTE_SHOWN_MS);
  };

  return {
    quotedMessage,
    onClearQuote: () => setQuotedMessage(null),
    onQuote,
  };
}
