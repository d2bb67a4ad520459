import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, Text, View } from 'react-native';
import type { StickerCategory, StickerItem } from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import { Arrow } from '@/ui/icons';
import { BottomSheetWrapper, Button, openLink, Picture, useColumnWidth } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { CategoryButton } from './CategoryButton';
import { describeCategory } from './useStickerCategory';

const GAP = 14;
const COLUMNS = 4;
/** Five gaps: beside the stickers and between them. */
const FREE_WIDTH = 70;

function Author({ category }: { category: StickerCategory }) {
  const { name = '', link = '' } = category.author ?? {};
  if (!link) return null;
  const open = () => {
    sensorTrack.click('view_creater_click', {
      content_add_info: describeCategory(category),
      content_info: { id: name, type: 'CREATER' },
    });
    openLink(link, name);
  };
  return (
    <Button
      accessibilityRole="link"
      accessibilityLabel={name || link}
      hitSlop={{ top: 4, bottom: 12 }}
      className="min-h-5 self-start"
      onPress={open}
    >
      <Text className="text-[12px] font-bold leading-4 text-text/70">{name}</Text>
    </Button>
  );
}

/** Stickers are see-through, so the ground goes when the picture has come. */
function StickerPicture({ sticker, side }: { sticker: StickerItem; side: number }) {
  const [isThere, setIsThere] = useState(false);
  return (
    <Picture
      source={sticker.image}
      accessibilityLabel={sticker.name}
      className={isThere ? 'bg-transparent' : undefined}
      style={{ width: side, height: side, borderRadius: 5, marginBottom: GAP }}
      onLoad={() => setIsThere(true)}
    />
  );
}

interface StickersModalProps {
  visible: boolean;
  onClose: () => void;
  category: StickerCategory;
}

/** All stickers of a category. */
export function StickersModal({ visible, onClose, category }: StickersModalProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const side = (useColumnWidth() - FREE_WIDTH) / COLUMNS;

  return (
    <BottomSheetWrapper
      show={visible}
      onClose={onClose}
      aria-label={category.name}
      style={{ paddingHorizontal: GAP }}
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
          <Author category={category} />
        </View>
        <CategoryButton isQuiet category={category} />
      </View>
      <ScrollView
        showsVerticalScrollIndicator={false}
        className="w-full grow-0"
        contentContainerStyle={{ flexDirection: 'row', flexWrap: 'wrap', columnGap: GAP }}
      >
        {category.stickers.map((sticker) => (
          <StickerPicture key={sticker.id} sticker={sticker} side={side} />
        ))}
      </ScrollView>
    </BottomSheetWrapper>
  );
}
