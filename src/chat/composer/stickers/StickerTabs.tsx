import { Image } from 'expo-image';
import { ScrollView, View } from 'react-native';
import {
  CUSTOM_STICKERS_CATEGORY_ID,
  OFFICIAL_STICKERS_CATEGORY_ID,
  type StickerCategory,
} from '@/ai/stickers';
import { cn } from '@/core/app';
import { StickerHeartIcon, StickerStoreIcon } from '@/ui/icons';
import { Button } from '@/ui/kit';

const IMAGE_STYLE = { width: 24, height: 24, borderRadius: 4 };

function TabIcon({ id, image }: StickerCategory) {
  if (id === CUSTOM_STICKERS_CATEGORY_ID) return <StickerHeartIcon />;
  if (id === OFFICIAL_STICKERS_CATEGORY_ID) return <StickerStoreIcon />;
  return <Image source={image} accessibilityLabel="" contentFit="cover" style={IMAGE_STYLE} />;
}

interface StickerTabsProps {
  categories: readonly StickerCategory[];
  selectedId?: string;
  onPress: (category: StickerCategory) => void;
}

export const StickerTabs = ({ categories, selectedId, onPress }: StickerTabsProps) => (
  <ScrollView
    horizontal
    showsHorizontalScrollIndicator={false}
    className="grow-0"
    contentContainerClassName="gap-1 px-2.5"
  >
    {categories.map((category) => {
      const isSelected = category.id === selectedId;
      return (
        <Button
          key={category.id}
          accessibilityLabel={category.name}
          accessibilityState={{ selected: isSelected }}
          aria-pressed={isSelected}
          hitSlop={{ top: 4, bottom: 4 }}
          className="touch-target h-9 w-9 overflow-visible"
          onPress={() => onPress(category)}
        >
          <View
            className={cn(
              'h-9 w-9 items-center justify-center rounded-[10px]',
              isSelected && 'bg-surface dark:bg-surface-muted',
            )}
          >
            <TabIcon {...category} />
          </View>
        </Button>
      );
    })}
  </ScrollView>
);
