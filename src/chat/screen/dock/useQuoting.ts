import type { PrimitiveAtom } from 'jotai';
import { useEffect } from 'react';
import { useRemoteStickers } from '@/ai/stickers';
import { useAtom } from '@/core/state';
import type { LocalMessage, QuotedMessage } from '@/model';
import { buildQuotedMessage } from '@/store';
import type { ChatDock } from './useChatDock';

interface QuotingInput {
  chatId: string;
  /** What the next message refers to. */
  quote: PrimitiveAtom<QuotedMessage | null>;
  messages: LocalMessage[];
  isLoading: boolean;
  dock: ChatDock;
}

/** By then the composer has grown by the quote. */
const QUOTE_SHOWN_MS = 320;

/** Lets the user refer to a message with what they send next. */
export function useQuoting({ chatId, quote, messages, isLoading, dock }: QuotingInput) {
  const [quotedMessage, setQuotedMessage] = useAtom(quote);
  const { findRemoteSticker } = useRemoteStickers();

  const isGone =
    !isLoading && quotedMessage !== null && !messages.some(({ id }) => id === quotedMessage.id);
  useEffect(() => {
    if (isGone) setQuotedMessage(null);
  }, [isGone, setQuotedMessage]);

  const onQuote = (message: LocalMessage) => {
    setQuotedMessage(buildQuotedMessage({ chatId, message, findSticker: findRemoteSticker }));
    dock.composer.current?.focusInput();
    const showEnd = () => void dock.list.current?.scrollToEnd({ animated: false });
    requestAnimationFrame(showEnd);
    setTimeout(showEnd, QUOTE_SHOWN_MS);
  };

  return {
    quotedMessage,
    onClearQuote: () => setQuotedMessage(null),
    onQuote,
  };
}
