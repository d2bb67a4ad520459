import { useRef } from 'react';
import type { StickerItem } from '@/ai/stickers';
import { runInBackground } from '@/core/diagnostics';
import type { QuotedMessage, UserVoiceMessageContent } from '@/model';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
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

interface SendFunctionsInput {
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
    | 'trackContext'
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
}: SendFunctionsInput) {
  const { handleSendSticker, handleSendImage, handleSendRecognition } = chat;
  const quotedMessage = chat.quotedMessage ?? undefined;
  // `useStableCallbacks` calls the latest version of this function. So even after an `await`,
  // `quotedMessage` is the quote that is shown at that moment.
  const { clearSentQuote } = useStableCallbacks({
    /** Removes a sent quote from the composer, unless the user has already chosen another quote. */
    clearSentQuote(sentQuote: QuotedMessage | undefined) {
      if (quotedMessage?.id !== sentQuote?.id) return;
      if (sentQuote) scrollDuringQuoteResize(scrollToEnd);
      chat.onClearQuote?.();
    },
  });

  const sendDraft = useSendText({
    composerText,
    handleSubmit: chat.handleSubmit,
    quotedMessage,
    async onSent(text, result) {
      clearSentQuote(quotedMessage);
      // During a festival, a text with the festival's greeting starts an animation, but only if
      // moderation has approved the text.
      const isApproved = chat.waitForApproval ? await chat.waitForApproval(result) : true;
      if (!isApproved) return;
      requestAnimationFrame(() =>
        triggerMatchingEasterEgg(text, chat.onEasterEggTrigger, chat.trackContext),
      );
    },
  });

  const sendRecording = async (recording: UserVoiceMessageContent) => {
    if (!handleSendRecognition) return;
    const result = await handleSendRecognition({ ...recording, quotedMessage });
    if (result !== false) clearSentQuote(quotedMessage);
  };

  const lastStickerAt = useRef(-Infinity);
  return {
    sendDraft,
    sendSticker(sticker: StickerItem) {
      if (!handleSendSticker) return;
      const now = performance.now();
      if (now - lastStickerAt.current < MIN_STICKER_INTERVAL_MS) return;
      lastStickerAt.current = now;
      handleSendSticker(sticker, quotedMessage);
      clearSentQuote(quotedMessage);
      restartReplyTimer();
    },
    sendImage(uri: string) {
      if (!handleSendImage) return;
      handleSendImage(uri, quotedMessage);
      clearSentQuote(quotedMessage);
    },
    sendRecording: (recording: UserVoiceMessageContent) =>
      runInBackground(sendRecording(recording), {
        module: 'composer',
        operation: 'sendRecording',
      }),
  };
}
