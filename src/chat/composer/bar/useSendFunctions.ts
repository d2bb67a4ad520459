import type { PrimitiveAtom } from 'jotai';
import { useRef } from 'react';
import type { StickerItem } from '@/ai/stickers';
import { runInBackground } from '@/core/diagnostics';
import type { QuotedMessage, UserVoiceMessageContent } from '@/model';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { triggerMatchingEasterEgg } from '../../easter-eggs/triggerMatchingEasterEgg';
import type { ComposerText } from '../field/useComposerText';
import { useSendText } from '../field/useSendText';
import { useSendTopicWhenChosen } from '../field/useSendTopicWhenChosen';
import { scrollDuringQuoteResize } from '../scrollDuringQuoteResize';
import type { ChatBarProps } from '../types';

/**
 * The minimum time between two stickers, in milliseconds. A faster second press counts as an
 * accidental double press.
 */
const MIN_STICKER_INTERVAL_MS = 400;

interface SendFunctionsInput {
  chat: ChatBarProps;
  draftAtom: PrimitiveAtom<string>;
  composerText: ComposerText;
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
  draftAtom,
  composerText,
  restartReplyTimer,
}: SendFunctionsInput) {
  const quotedMessage = chat.quotedMessage ?? undefined;
  // The user may choose another quote while a message is being sent. `useStableCallbacks` lets
  // `clearSentQuote` read the latest `quotedMessage`.
  const { clearSentQuote } = useStableCallbacks({
    /** Removes a sent quote from the composer, unless the user has already chosen another quote. */
    clearSentQuote(sentQuote: QuotedMessage | undefined) {
      if (!sentQuote || sentQuote.id !== quotedMessage?.id) return;
      scrollDuringQuoteResize(chat.onFocus);
      chat.onClearQuote?.();
    },
  });

  const { sendDraft, sendTopic } = useSendText({
    handleSubmit: chat.handleSubmit,
    quotedMessage,
    draftAtom,
    composerText,
    async onSent(sent) {
      clearSentQuote(sent.quotedMessage);
      // During a festival, a text with the festival's greeting starts an animation, but only if
      // moderation has approved the text.
      const isApproved = chat.waitForApproval ? await chat.waitForApproval(sent.messageId) : true;
      if (!isApproved) return;
      requestAnimationFrame(() =>
        triggerMatchingEasterEgg(sent.text, chat.onEasterEggTrigger, chat.trackContext),
      );
    },
  });

  useSendTopicWhenChosen(sendTopic);

  const sendRecordingAndClearQuote = async (recording: UserVoiceMessageContent) => {
    const isSent = await chat.handleSendRecognition?.({ ...recording, quotedMessage });
    if (isSent) clearSentQuote(quotedMessage);
  };

  const lastStickerAt = useRef(-Infinity);
  // `handleSendSticker` and `handleSendImage` do not return whether the message was sent, so the
  // quote is always removed.
  return {
    sendDraft,
    sendSticker(sticker: StickerItem) {
      const now = performance.now();
      if (now - lastStickerAt.current < MIN_STICKER_INTERVAL_MS) return;
      lastStickerAt.current = now;
      chat.handleSendSticker?.(sticker, quotedMessage);
      clearSentQuote(quotedMessage);
      restartReplyTimer();
    },
    sendImage(uri: string) {
      chat.handleSendImage?.(uri, quotedMessage);
      clearSentQuote(quotedMessage);
    },
    sendRecording(recording: UserVoiceMessageContent) {
      runInBackground(sendRecordingAndClearQuote(recording), {
        module: 'composer',
        operation: 'sendRecording',
      });
    },
  };
}
