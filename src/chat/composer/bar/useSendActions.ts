import { useRef } from 'react';
import type { StickerItem } from '@/ai/stickers';
import type { UserVoiceAction } from '@/model';
import { triggerMatchingEasterEgg } from '../../easter-eggs/triggerMatchingEasterEgg';
import type { ComposerText } from '../field/useComposerText';
import { useSendChosenTopic, useSendText } from '../field/useSendText';
import type { ChatBarProps } from '../types';

/**
 * The minimum time between two stickers, in milliseconds. A faster second press counts as an
 * accidental double press.
 */
const MIN_STICKER_INTERVAL_MS = 400;

/** How long the composer takes to grow or shrink when a quote is added or removed. */
const QUOTE_RESIZE_MS = 320;

/** Scrolls to the end twice: immediately, and after a quote has changed the composer's height. */
export function scrollDuringQuoteResize(scrollToEnd: () => void): void {
  requestAnimationFrame(() => scrollToEnd());
  setTimeout(() => scrollToEnd(), QUOTE_RESIZE_MS);
}

interface SendActionsInput extends Pick<ChatBarProps, 'trackContext'> {
  chat: Pick<
    ChatBarProps,
    | 'handleSubmit'
    | 'hasPassed'
    | 'handleSendSticker'
    | 'handleSendImage'
    | 'handleSendRecognition'
    | 'quotedMessage'
    | 'onClearQuote'
    | 'onEasterEggTrigger'
    | 'onFocus'
  >;
  composerText: ComposerText;
  /**
   * Delays the role's reply. Called after a sticker was sent, because the user may send more
   * messages.
   */
  restartReplyTimer: () => void;
}

/**
 * Returns the functions that send texts, stickers, images and recordings. If the user has chosen a
 * message to quote, each function adds this quote, and then removes it from the composer.
 */
export function useSendActions({
  chat,
  composerText,
  restartReplyTimer,
  trackContext,
}: SendActionsInput) {
  const quotedMessage = chat.quotedMessage ?? undefined;
  // This quote is always the one that was sent. The chat accepts a message as soon as it is stored
  // on this device, so the user has no time to choose another quote.
  const clearSentQuote = () => {
    // Call `onFocus` to scroll to the end of the chat, not to change the focus.
    if (quotedMessage) scrollDuringQuoteResize(() => chat.onFocus());
    chat.onClearQuote?.();
  };

  const { sendDraft, sendTopic } = useSendText({
    composerText,
    handleSubmit: chat.handleSubmit,
    quotedMessage,
    async onSent(text, result) {
      clearSentQuote();
      const isApproved = chat.hasPassed ? await chat.hasPassed(result) : true;
      if (!isApproved) return;
      requestAnimationFrame(() =>
        triggerMatchingEasterEgg(text, chat.onEasterEggTrigger, trackContext),
      );
    },
  });
  useSendChosenTopic(sendTopic);

  const lastStickerAt = useRef(-Infinity);
  return {
    sendDraft,
    sendSticker(sticker: StickerItem) {
      const now = performance.now();
      if (now - lastStickerAt.current < MIN_STICKER_INTERVAL_MS) return;
      lastStickerAt.current = now;
      chat.handleSendSticker?.(sticker, quotedMessage);
      clearSentQuote();
      restartReplyTimer();
    },
    sendImage(uri: string) {
      chat.handleSendImage?.(uri, quotedMessage);
      clearSentQuote();
    },
    async sendVoice(action: UserVoiceAction): Promise<void> {
      const result = await chat.handleSendRecognition?.({ ...action, quotedMessage });
      if (result !== false) clearSentQuote();
    },
  };
}
