import { useRef } from 'react';
import type { StickerItem } from '@/ai/stickers';
import type { UserVoiceMessageContent } from '@/model';
import { triggerMatchingEasterEgg } from '../../easter-eggs/triggerMatchingEasterEgg';
import type { ComposerText } from '../field/useComposerText';
import { useSendText } from '../field/useSendText';
import { scrollDuringQuoteResize } from '../scrollDuringQuoteResize';
import type { ChatBarProps } from '../types';

/**
 * The minimum time between two stickers, in milliseconds. A faster second press counts as an
 * accidental double press.
 */
const MIN_STICKER_INTERVAL_MS = 400;

interface SendFunctionsInput extends Pick<ChatBarProps, 'trackContext'> {
  chat: Pick<
    ChatBarProps,
    | 'handleSubmit'
    | 'waitForApproval'
    | 'handleSendSticker'
    | 'handleSendImage'
    | 'handleSendRecognition'
    | 'quotedMessage'
    | 'onClearQuote'
    | 'onEasterEggTrigger'
  >;
  composerText: ComposerText;
  scrollToEnd: () => void;
  /**
   * Restarts the delay before the role replies. Called after a sticker, because the user may send
   * more messages.
   */
  restartReplyTimer: () => void;
}

/**
 * Returns the functions that send texts, stickers, images and recordings. If the user has chosen a
 * message to quote, each function also sends the quote, and then removes it from the composer.
 */
export function useSendFunctions({
  chat,
  composerText,
  scrollToEnd,
  restartReplyTimer,
  trackContext,
}: SendFunctionsInput) {
  const quotedMessage = chat.quotedMessage ?? undefined;
  /**
   * Removes the quote of the sent message from the composer. The user cannot have chosen another
   * quote yet, because storing a message takes only a moment.
   */
  const clearSentQuote = () => {
    if (quotedMessage) scrollDuringQuoteResize(scrollToEnd);
    chat.onClearQuote?.();
  };

  const { sendDraft, sendTopic } = useSendText({
    composerText,
    handleSubmit: chat.handleSubmit,
    quotedMessage,
    async onSent(text, outcome) {
      clearSentQuote();
      // A greeting starts the festival's animation only if moderation has approved the text.
      const isApproved = chat.waitForApproval ? await chat.waitForApproval(outcome) : true;
      if (!isApproved) return;
      requestAnimationFrame(() =>
        triggerMatchingEasterEgg(text, chat.onEasterEggTrigger, trackContext),
      );
    },
  });

  const lastStickerAt = useRef(-Infinity);
  return {
    sendDraft,
    sendTopic,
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
    async sendVoice(action: UserVoiceMessageContent): Promise<void> {
      const result = await chat.handleSendRecognition?.({ ...action, quotedMessage });
      if (result !== false) clearSentQuote();
    },
  };
}
