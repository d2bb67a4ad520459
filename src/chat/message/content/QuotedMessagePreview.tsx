import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import type { QuotedMessage } from '@/model';
import { ImageWithPreview, ThemedText } from '@/ui/kit';

const PICTURES = ['user_image', 'sticker'];

const getPicture = ({ type, imageUri }: QuotedMessage): string | undefined =>
  PICTURES.includes(type) && typeof imageUri === 'string' ? imageUri : undefined;

export function QuotedMessageContent({ quotedMessage }: { quotedMessage: QuotedMessage }) {
  const { t } = useTranslation();
  const { contentUnavailable, senderName, previewText } = quotedMessage;
  const picture = getPicture(quotedMessage);

  if (contentUnavailable) {
    return (
      <ThemedText type="sm" numberOfLines={1} className="italic text-text-muted">
        {t('引用内容不存在')}
      </ThemedText>
    );
  }
  if (picture) {
    return (
      <View className="flex-row items-center gap-1">
        <ThemedText type="sm" numberOfLines={1} className="shrink">
          {`${senderName}：`}
        </ThemedText>
        <ImageWithPreview
          source={picture}
          style={{ width: 40, height: 40, borderRadius: 6 }}
          contentFit="cover"
          cachePolicy="memory-disk"
        />
      </View>
    );
  }
  return (
    <ThemedText type="sm" numberOfLines={2} style={{ lineHeight: 16 }}>
      {`${senderName}：${previewText}`}
    </ThemedText>
  );
}

/** What a message of the user refers to, under its bubble. */
export const QuotedMessagePreview = memo(function QuotedMessagePreview({
  quotedMessage,
}: {
  quotedMessage?: QuotedMessage;
}) {
  if (!quotedMessage) return null;
  return (
    <View className="mr-[38px] mt-1 max-w-[75%] self-end overflow-hidden rounded-lg bg-surface/90">
      <View className="bg-black/10 px-3 py-2">
        <QuotedMessageContent quotedMessage={quotedMessage} />
      </View>
    </View>
  );
});
