import type { PrimitiveAtom } from 'jotai';
import { useRemoteStickers } from '@/ai/stickers';
import { useAtom } from '@/core/state';
import type { LocalMessage, QuotedMessage } from '@/model';
import { buildQuotedMessage } from '@/store';
import { scrollDuringQuoteResize } from '../../composer/scrollDuringQuoteResize';
import type { ChatLayout } from './useChatLayout';

interface UseQuotedMessageOptions {
  chatId: string;
  /**
   * Holds the message that the user has chosen to quote in the next message. `ChatController`
   * resets the atom if that message is deleted.
   */
  quoteAtom: PrimitiveAtom<QuotedMessage | null>;
  layout: ChatLayout;
}

/** Lets the user quote a message in the next message. */
export function useQuotedMessage({ chatId, quoteAtom, layout }: UseQuotedMessageOptions) {
  const [quotedMessage, setQuotedMessage] = useAtom(quoteAtom);
  const { findRemoteSticker } = useRemoteStickers();

  const onQuote = (message: LocalMessage) => {
    setQuotedMessage(buildQuotedMessage({ chatId, message, findSticker: findRemoteSticker }));
    layout.composer.current?.focusInput();
    scrollDuringQuoteResize(() => void layout.list.current?.scrollToEnd({ animated: false }));
  };

  return { quotedMessage, onClearQuote: () => setQuotedMessage(null), onQuote };
}
