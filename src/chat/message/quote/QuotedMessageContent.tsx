/*
 * Renders the one- or two-line preview of a quoted message. The branches are tried in order:
 * unavailable content, gift, image, voice, and finally plain text, which also catches images
 * without an address and voice messages without a duration. Gifts, images and voice messages share
 * a row that starts with the sender's name.
 */
import { Image } from 'expo-image';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { QuotedMessage } from '@/model';
import { files } from '@/platform/files';
import { GIFT_IMAGE_RATIOS, getGiftQuoteImageSource } from '@/ui/gifts';
import { ImageWithPreview, ThemedText } from '@/ui/kit';
import { toPlainText } from '@/ui/rich-text';
import { rgbToHex, useThemeContext } from '@/ui/theme';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { VoicePlaybackIcon } from '../voice/VoicePlaybackIcon';

interface QuotedMessageContentProps {
  quotedMessage: QuotedMessage;
  /** The current image of a quoted sticker. Replaces the image that is stored in the quote. */
  resolvedImageUri?: string;
  isVoicePlaying?: boolean;
}

const IMAGE_MESSAGE_TYPES = ['user_image', 'sticker'];
const VOICE_MESSAGE_TYPES = ['user_voice', 'voice_message'];
const IMAGE_HEIGHT = 40;
const TEXT_STYLE = { lineHeight: scaleFontSizeInBrowsers(16) };

export const isVoiceQuote = ({ type }: QuotedMessage): boolean =>
  VOICE_MESSAGE_TYPES.includes(type);

/**
 * Turns empty strings and values of other types into undefined, so callers can use `??` and simple
 * truth checks.
 */
const getNonEmptyString = (value: unknown): string | undefined =>
  typeof value === 'string' && value ? value : undefined;

/**
 * The name may shrink and is cut off after one line, which leaves room for the picture or voice
 * icon beside it.
 */
const SenderName = ({ children }: { children: string }) => (
  <ThemedText
    type="sm"
    numberOfLines={1}
    className="shrink font-bold text-text/80"
    style={TEXT_STYLE}
  >
    {children}
  </ThemedText>
);

const ContentWithSender = ({ sender, children }: { sender: string; children: ReactNode }) => (
  <View className="flex-row items-center gap-1">
    <SenderName>{sender}</SenderName>
    {children}
  </View>
);

/** A short form of the quoted message, with the name of its sender. */
export function QuotedMessageContent({
  quotedMessage,
  resolvedImageUri,
  isVoicePlaying = false,
}: QuotedMessageContentProps) {
  const { t } = useTranslation();
  const { colors } = useThemeContext();
  const { type, senderName, previewText, duration, contentUnavailable } = quotedMessage;
  const sender = `${senderName}${t('：')}`;
  const mutedColor = rgbToHex(colors.textMuted);
  // The address passed by the caller takes precedence; the stored one is used only if that is null
  // or undefined.
  const imageUri = resolvedImageUri ?? getNonEmptyString(quotedMessage.imageUri);

  // This check must stay first. Otherwise a quote whose content is gone would still show whatever
  // image, duration or text is stored in it.
  if (contentUnavailable) {
    return (
      <ThemedText type="sm" numberOfLines={1} className="italic text-text/70" style={TEXT_STYLE}>
        {t('引用内容不存在')}
      </ThemedText>
    );
  }
  if (type === 'gift') {
    // Any action other than `open`, including a missing one, shows the picture for sending.
    const isOpened = quotedMessage.giftAction === 'open';
    return (
      <ContentWithSender sender={sender}>
        <Image
          source={getGiftQuoteImageSource(
            getNonEmptyString(quotedMessage.giftCode),
            isOpened ? 'open' : 'send',
          )}
          style={{
            width: IMAGE_HEIGHT * GIFT_IMAGE_RATIOS.message,
            height: IMAGE_HEIGHT,
            borderRadius: 8,
          }}
          contentFit="contain"
          accessibilityLabel={previewText}
        />
      </ContentWithSender>
    );
  }
  // An image or sticker without an address falls through to the text branch, so the reader sees
  // the preview text instead of an empty square.
  if (IMAGE_MESSAGE_TYPES.includes(type) && imageUri) {
    return (
      <ContentWithSender sender={sender}>
        <ImageWithPreview
          source={files.toLoadableUri(imageUri)}
          style={{ width: IMAGE_HEIGHT, height: IMAGE_HEIGHT, borderRadius: 6 }}
          contentFit="cover"
          cachePolicy="memory-disk"
        />
      </ContentWithSender>
    );
  }
  // A duration of zero or none falls through to the text as well. Other durations are rounded up,
  // so 2.1 is shown as 3″ and a very short recording never as 0″.
  if (isVoiceQuote(quotedMessage) && duration) {
    return (
      <ContentWithSender sender={sender}>
        <VoicePlaybackIcon
          isPlaying={isVoicePlaying}
          color={mutedColor}
          size={14}
          waveHeight={14}
        />
        <ThemedText type="sm" className="text-text/80" style={TEXT_STYLE}>
          {`${Math.ceil(duration)}″`}
        </ThemedText>
      </ContentWithSender>
    );
  }
  // The sender is nested inside the text instead of using `ContentWithSender`, so name and message
  // wrap together as one paragraph and share the limit of two lines.
  return (
    <ThemedText type="sm" numberOfLines={2} className="text-text/80" style={TEXT_STYLE}>
      <ThemedText type="sm" className="font-bold text-text/80" style={TEXT_STYLE}>
        {sender}
      </ThemedText>
      {/* Add no space after the colon: a full-width colon already includes one. */}
      {sender.endsWith('：') ? '' : ' '}
      {toPlainText(getNonEmptyString(previewText) ?? '')}
    </ThemedText>
  );
}
