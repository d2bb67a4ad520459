import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import type { StickerItem } from '@/ai/stickers';
import { StickerAddIcon } from '@/ui/icons';
import { Button, menuGestures } from '@/ui/kit';
import { getDescription } from './stickerFile';

interface StickerCellProps {
  sticker: StickerItem;
  side: number;
  onPress: (sticker: StickerItem) => void;
  onLongPress?: (sticker: StickerItem) => void;
}

export function StickerCell({ sticker, side, onPress, onLongPress }: StickerCellProps) {
  const { onLongPress: hold, ...browserOnly } = menuGestures(() => onLongPress?.(sticker));
  return (
    <View {...(onLongPress && browserOnly)}>
      <Button
        accessibilityLabel={onLongPress ? getDescription(sticker.name) : sticker.name}
        onPress={() => onPress(sticker)}
        onLongPress={onLongPress && hold}
      >
        <Image
          source={sticker.image}
          accessibilityLabel=""
          cachePolicy="memory-disk"
          contentFit="cover"
          style={{ width: side, height: side, borderRadius: 4 }}
        />
      </Button>
    </View>
  );
}

/** Stands before the user's own stickers. */
export function AddStickerCell({ side, onPress }: { side: number; onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Button accessibilityLabel={t('添加表情')} onPress={onPress}>
      <View
        className="items-center justify-center rounded-[10px] border-[1.5px] border-dashed border-text/25 bg-surface"
        style={{ width: side, height: side }}
      >
        <StickerAddIcon />
      </View>
    </Button>
  );
}
