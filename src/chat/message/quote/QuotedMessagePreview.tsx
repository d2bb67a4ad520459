import { memo, type ReactNode } from 'react';
import { Pressable } from 'react-native';
import { useRemoteStickers } from '@/ai/stickers';
import { isIos } from '@/core/app';
import type { QuotedMessage } from '@/model';
import { useVoiceClipPlayer } from '@/platform/audio';
import { usePauseOnBlur } from '../voice/usePauseOnBlur';
import { isVoiceQuote, QuotedMessageContent } from './QuotedMessageContent';
import { ComposerQuoteFrame, MessageQuoteFrame, type QuoteAppearance } from './QuoteFrames';

interface QuotedMessagePreviewProps {
  quotedMessage?: QuotedMessage;
  /**
   * Where the quote is shown. `input`: above the composer's text field. `message`: below the
   * message that contains the quote.
   */
  variant?: 'input' | 'message';
  /** The composer's style. Ignored if `variant` is `message`. */
  appearance?: QuoteAppearance;
  /** Called when the user removes the quote from the composer. */
  onClearQuote?: () => void;
}

interface QuoteProps {
  quotedMessage: QuotedMessage;
}

function StickerQuote({ quotedMessage }: QuoteProps) {
  const { findRemoteSticker } = useRemoteStickers();
  // Search the sticker catalogue only by id, because the sticker's name in the quote may be in
  // another language.
  const sticker = findRemoteSticker({ id: String(quotedMessage.stickerId ?? '') });
  return <QuotedMessageContent quotedMessage={quotedMessage} resolvedImageUri={sticker?.image} />;
}

function VoiceQuote({ quotedMessage, audioUri }: QuoteProps & { audioUri: string }) {
  const { isPlaying, toggle, pause } = useVoiceClipPlayer(audioUri, 'quoted-voice-');
  usePauseOnBlur(pause);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${quotedMessage.senderName} ${quotedMessage.previewText}`}
      className="active:opacity-80"
      onPress={toggle}
    >
      <QuotedMessageContent quotedMessage={quotedMessage} isVoicePlaying={isPlaying} />
    </Pressable>
  );
}

function renderQuoteContent(quotedMessage: QuotedMessage): ReactNode {
  const { type, imageUri, audioUri, contentUnavailable } = quotedMessage;
  const isAvailable = !contentUnavailable;
  if (isAvailable && isVoiceQuote(quotedMessage) && typeof audioUri === 'string') {
    return <VoiceQuote quotedMessage={quotedMessage} audioUri={audioUri} />;
  }
  if (isAvailable && type === 'sticker' && !imageUri) {
    return <StickerQuote quotedMessage={quotedMessage} />;
  }
  return <QuotedMessageContent quotedMessage={quotedMessage} />;
}

/** A short form of the message that another message quotes. Renders nothing without a quote. */
export const QuotedMessagePreview = memo(function QuotedMessagePreview({
  quotedMessage,
  variant = 'input',
  appearance = isIos ? 'glass' : 'legacy',
  onClearQuote,
}: QuotedMessagePreviewProps) {
  if (!quotedMessage) return null;
  const quote = renderQuoteContent(quotedMessage);
  if (variant === 'message') return <MessageQuoteFrame>{quote}</MessageQuoteFrame>;
  return (
    <ComposerQuoteFrame appearance={appearance} onClearQuote={onClearQuote}>
      {quote}
    </ComposerQuoteFrame>
  );
});
