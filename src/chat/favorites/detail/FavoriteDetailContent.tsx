import { Pressable, Text, View } from 'react-native';
import type { FavoriteItem } from '@/model';
import { getContentKind, getContentPreview, getImageUri } from '@/store/favorites';
import { useAppWidth } from '@/ui/kit';
import { toPlainText } from '@/ui/rich-text/parseRichText';
import { FavoriteImage } from '../cards/FavoriteImage';
import { TransferCard } from '../cards/TransferCard';
import { VoiceCard } from '../cards/VoiceCard';
import { copyMessage } from '../../message/actions/copyMessage';

export function FavoriteDetailContent({ item }: { item: FavoriteItem }) {
  const imageWidth = useAppWidth() - 142;
  const kind = getContentKind(item);
  if (kind === 'transfer') return <TransferCard item={item} />;
  if (kind === 'voice') {
    return (
      <View className="w-full px-7">
        <VoiceCard item={item} variant="detail" />
      </View>
    );
  }
  const imageUri = getImageUri(item);
  if (imageUri) {
    return (
      <View className="mt-[45px]">
        <FavoriteImage
          uri={imageUri}
          style={{ width: imageWidth, height: 260, borderRadius: 12 }}
        />
      </View>
    );
  }
  const textElement = (
    <Text className="text-center text-[18px] leading-[30px] text-text">
      {toPlainText(getContentPreview(item))}
    </Text>
  );
  if (kind === 'image') return textElement;
  return (
    <Pressable
      accessible={false}
      tabIndex={-1}
      className="w-full cursor-auto select-text px-8 web:[-webkit-touch-callout:none] web:[@media(pointer:coarse)]:select-none"
      onLongPress={({ nativeEvent }) => {
        // In browsers, users hold the mouse button down to select text, so only a long touch copies
        // the message.
        if ((nativeEvent as { type?: string }).type !== 'mousedown') copyMessage(item.content);
      }}
    >
      {textElement}
    </Pressable>
  );
}
