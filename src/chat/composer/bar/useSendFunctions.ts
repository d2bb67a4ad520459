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
  props: ChatBarProps;
  draftAtom: PrimitiveAtom<string>;
  composerText: ComposerText;
  /** Restarts the delay before the role replies. */
  restartReplyTimer: () => void;
}

/**
 * Returns the functions that send texts, stickers, images and recordings. If the user has chosen a
 * message to quote, each function also sends the quote, and then removes it from the composer.
 */
export function useSendFunctions({
  props,
  draftAtom,
  composerText,
  restartReplyTimer,
}: SendFunctionsInput) {
  const quotedMessage = props.quotedMessage ?? undefined;
  // The user may choose another quote while a message is being sent. `useStableCallbacks` lets
  // `clearSentQuote` read the latest `quotedMessage`.
  const { clearSentQuote } = useStableCallbacks({
    /** Removes a sent quote from the composer, unless the user has already chosen another quote. */
    clearSentQuote(sentQuote: QuotedMessage | undefined) {
      if (!sentQuote || sentQuote.id !== quotedMessage?.id) return;
      scrollDuringQuoteResize(props.onFocus);
      props.onClearQuote?.();
    },
  });

  const { sendDraft, sendTopic } = useSendText({
    handleSubmit: props.handleSubmit,
    quotedMessage,
    draftAtom,
    composerText,
    async onSent(sent) {
      clearSentQuote(sent.quotedMessage);
      // During a festival, a text with the festival's greeting starts an animation, but only if
      // moderation has approved the text.
      const isApproved = props.waitForApproval ? await props.waitForApproval(sent.messageId) : true;
      if (!isApproved) return;
      requestAnimationFrame(() =>
        triggerMatchingEasterEgg(sent.text, props.onEasterEggTrigger, props.trackContext),
      );
    },
  });
  useSendTopicWhenChosen(sendTopic);

  /** Keeps the quote if the recording was not sent, so that the user can record again. */
  const sendRecordingAndClearQuote = async (recording: UserVoiceMessageContent) => {
    const isSent = await props.handleSendRecognition?.({ ...recording, quotedMessage });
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
      props.handleSendSticker?.(sticker, quotedMessage);
      clearSentQuote(quotedMessage);
      // Delay the role's reply, because the user may send more messages.
      restartReplyTimer();
    },
    sendImage(uri: string) {
      props.handleSendImage?.(uri, quotedMessage);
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
