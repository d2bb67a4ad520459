import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import type { StickerItem } from '@/ai/stickers';
import { StickerAddIcon } from '@/ui/icons';
import { Button, useMenuGestures } from '@/ui/kit';
import { getCustomStickerDescription } from './stickerFile';

const IMAGE_STYLE = { width: '100%', aspectRatio: 1, borderRadius: 4 } as const;

interface StickerCellProps {
  sticker: StickerItem;
  onPress: (sticker: StickerItem) => void;
  onLongPress?: (sticker: StickerItem) => void;
}

/** A sticker in the grid. Only custom stickers have `onLongPress`. */
export function StickerCell({ sticker, onPress, onLongPress }: StickerCellProps) {
  const isCustom = onLongPress !== undefined;
  const { onLongPress: openMenu, ...menuProps } = useMenuGestures(() => onLongPress?.(sticker));
  return (
    <View className="flex-1" {...(isCustom ? menuProps : undefined)}>
      <Button
        accessibilityLabel={isCustom ? getCustomStickerDescription(sticker.name) : sticker.name}
        onPress={() => onPress(sticker)}
        onLongPress={isCustom ? openMenu : undefined}
      >
        <Image
          source={sticker.image}
          accessibilityLabel=""
          cachePolicy="memory-disk"
          contentFit="cover"
          style={IMAGE_STYLE}
        />
      </Button>
    </View>
  );
}

/** The cell before the user's custom stickers, with a button to add another one. */
export function AddStickerCell({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Button accessibilityLabel={t('添加表情')} className="flex-1" onPress={onPress}>
      <View className="aspect-square flex-1 items-center justify-center rounded-[10px] border-[1.5px] border-dashed border-text/25 bg-surface">
        <StickerAddIcon />
      </View>
    </Button>
  );
}
