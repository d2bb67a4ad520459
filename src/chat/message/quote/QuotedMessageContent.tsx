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
import { toTextSize } from '@/ui/theme/toTextSize';
import { VoiceGlyph } from '../voice/VoiceGlyph';

interface QuotedMessageContentProps {
  quotedMessage: QuotedMessage;
  /** The image of a sticker, if the quote itself contains none. */
  resolvedImageUri?: string;
  isVoicePlaying?: boolean;
}

const PICTURES = ['user_image', 'sticker'];
const VOICES = ['user_voice', 'voice_message'];
const PICTURE_HEIGHT = 40;
const LINE = { lineHeight: toTextSize(16) };

export const isVoiceQuote = ({ type }: QuotedMessage): boolean => VOICES.includes(type);

const textOf = (value: unknown): string | undefined =>
  typeof value === 'string' && value ? value : undefined;

const Sender = ({ children }: { children: string }) => (
  <ThemedText type="sm" numberOfLines={1} className="shrink font-bold text-text/80" style={LINE}>
    {children}
  </ThemedText>
);

const Labelled = ({ sender, children }: { sender: string; children: ReactNode }) => (
  <View className="flex-row items-center gap-1">
    <Sender>{sender}</Sender>
    {children}
  </View>
);

/** The quoted message in short form, with the name of its author. */
export function QuotedMessageContent({
  quotedMessage,
  resolvedImageUri,
  isVoicePlaying = false,
}: QuotedMessageContentProps) {
  const { t } = useTranslation();
  const { colors } = useThemeContext();
  const { type, senderName, previewText, duration, contentUnavailable } = quotedMessage;
  const sender = `${senderName}${t('：')}`;
  const muted = rgbToHex(colors.textMuted);
  const picture = resolvedImageUri ?? textOf(quotedMessage.imageUri);

  if (contentUnavailable) {
    return (
      <ThemedText type="sm" numberOfLines={1} className="italic text-text/70" style={LINE}>
        {t('引用内容不存在')}
      </ThemedText>
    );
  }
  if (type === 'gift') {
    const isOpened = quotedMessage.giftAction === 'open';
    return (
      <Labelled sender={sender}>
        <Image
          source={getGiftQuoteImageSource(
            textOf(quotedMessage.giftCode),
            isOpened ? 'open' : 'send',
          )}
          style={{
            width: PICTURE_HEIGHT * GIFT_IMAGE_RATIOS.message,
            height: PICTURE_HEIGHT,
            borderRadius: 8,
          }}
          contentFit="contain"
          accessibilityLabel={previewText}
        />
      </Labelled>
    );
  }
  if (PICTURES.includes(type) && picture) {
    return (
      <Labelled sender={sender}>
        <ImageWithPreview
          source={files.toLoadableUri(picture)}
          style={{ width: PICTURE_HEIGHT, height: PICTURE_HEIGHT, borderRadius: 6 }}
          contentFit="cover"
          cachePolicy="memory-disk"
        />
      </Labelled>
    );
  }
  if (isVoiceQuote(quotedMessage) && duration) {
    return (
      <Labelled sender={sender}>
        <VoiceGlyph isPlaying={isVoicePlaying} color={muted} size={14} waveHeight={14} />
        <ThemedText type="sm" className="text-text/80" style={LINE}>
          {`${Math.ceil(duration)}″`}
        </ThemedText>
      </Labelled>
    );
  }
  return (
    <ThemedText type="sm" numberOfLines={2} className="text-text/80" style={LINE}>
      <ThemedText type="sm" className="font-bold text-text/80" style={LINE}>
        {sender}
      </ThemedText>
      {/* The full-width colon already includes a space. */}
      {sender.endsWith('：') ? '' : ' '}
      {toPlainText(textOf(previewText) ?? '')}
    </ThemedText>
  );
}
