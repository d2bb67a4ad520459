import type { GestureResponderEvent } from 'react-native';
import type { FavoriteItem } from '@/model';
import { getContentKind, getContentPreview, getImageUri } from '@/store/favorites';
import { ThemedText } from '@/ui/kit';
import { toPlainText } from '@/ui/rich-text/parseRichText';
import { FavoriteImage } from '../cards/FavoriteImage';
import { TransferCard } from '../cards/TransferCard';
import { VoiceCard } from '../cards/VoiceCard';

interface FavoriteItemContentProps {
  item: FavoriteItem;
  onLongPress: (event: GestureResponderEvent) => void;
}

const IMAGE_STYLE = { width: 200, height: 200, borderRadius: 16 };

/** The preview of a favourite in the list. Long texts are cut off. */
export function FavoriteItemContent({ item, onLongPress }: FavoriteItemContentProps) {
  const kind = getContentKind(item);
  if (kind === 'transfer') return <TransferCard item={item} />;
  if (kind === 'voice') return <VoiceCard item={item} textNumberOfLines={2} />;
  const imageUri = getImageUri(item);
  if (imageUri) {
    return (
      <FavoriteImage uri={imageUri} style={IMAGE_STYLE} onLongPress={onLongPress as () => void} />
    );
  }
  return (
    <ThemedText type="moment" numberOfLines={3}>
      {toPlainText(getContentPreview(item))}
    </ThemedText>
  );
}
