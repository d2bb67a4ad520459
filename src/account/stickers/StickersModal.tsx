import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, Text, View } from 'react-native';
import type { StickerCategory, StickerItem } from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import { Arrow } from '@/ui/icons';
import { BottomSheetWrapper, Button, openLink, Picture, useAppWidth } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { StickerCategoryButton } from './StickerCategoryButton';
import { getCategoryAnalyticsInfo } from './useAddOrRemoveStickerCategory';

/** The gap between two stickers, and the padding of the sheet on both sides of the stickers. */
const STICKER_GAP = 14;
const STICKER_COLUMN_COUNT = 4;

/** Returns the size at which the columns and their gaps fill a sheet of the given width. */
export function getStickerSize(sheetWidth: number): number {
  const totalGap = STICKER_GAP * (STICKER_COLUMN_COUNT + 1);
  // Round down. Otherwise, rounding errors in the layout could move the last column to the next row.
  return Math.floor((sheetWidth - totalGap) / STICKER_COLUMN_COUNT);
}

function StickerAuthorLink({ category }: { category: StickerCategory }) {
  const { name = '', link = '' } = category.author ?? {};
  if (!link) return null;
  const label = name || link;
  const open = () => {
    sensorTrack.click('view_creater_click', {
      content_add_info: getCategoryAnalyticsInfo(category),
      content_info: { id: name, type: 'CREATER' },
    });
    openLink(link, name);
  };
  return (
    <Button
      accessibilityRole="link"
      accessibilityLabel={label}
      hitSlop={{ top: 4, bottom: 12 }}
      className="min-h-5 self-start"
      onPress={open}
    >
      <Text className="text-[12px] font-bold leading-4 text-text/70">{label}</Text>
    </Button>
  );
}

/** Removes the grey background when the image has loaded, because stickers can be transparent. */
function StickerImage({ sticker, size }: { sticker: StickerItem; size: number }) {
  const [isLoaded, setIsLoaded] = useState(false);
  return (
    <Picture
      source={sticker.image}
      accessibilityLabel={sticker.name}
      className={isLoaded ? 'bg-transparent' : undefined}
      style={{ width: size, height: size, borderRadius: 5, marginBottom: STICKER_GAP }}
      onLoad={() => setIsLoaded(true)}
    />
  );
}

interface StickersModalProps {
  visible: boolean;
  onClose: () => void;
  category: StickerCategory;
}

export function StickersModal({ visible, onClose, category }: StickersModalProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const size = getStickerSize(useAppWidth());

  return (
    <BottomSheetWrapper
      show={visible}
      onClose={onClose}
      aria-label={category.name}
      style={{ paddingHorizontal: STICKER_GAP }}
    >
      <View className="w-full flex-row items-center gap-1 pb-5 pt-3">
        <Button
          accessibilityLabel={t('返回')}
          className="-ml-2 h-11 w-11 rounded-full"
          onPress={onClose}
        >
          <Arrow rotation={180} size={20} strokeWidth={2} color={rgbToHex(colors.textMuted)} />
        </Button>
        <View className="min-w-0 flex-1">
          <Text
            role="heading"
            numberOfLines={1}
            className="text-[17px] font-semibold leading-[22px] text-text"
          >
            {category.name}
          </Text>
          <StickerAuthorLink category={category} />
        </View>
        <StickerCategoryButton isQuiet category={category} />
      </View>
      <ScrollView
        showsVerticalScrollIndicator={false}
        className="w-full grow-0"
        contentContainerStyle={{ flexDirection: 'row', flexWrap: 'wrap', columnGap: STICKER_GAP }}
      >
        {category.stickers.map((sticker) => (
          <StickerImage key={sticker.id} sticker={sticker} size={size} />
        ))}
      </ScrollView>
    </BottomSheetWrapper>
  );
}
