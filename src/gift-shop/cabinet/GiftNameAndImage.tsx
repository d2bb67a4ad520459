import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { giftCodeToNameAtom, useAtomValue } from '@/core/state';
import { getGiftImageAsset, getLocalizedGiftName, GIFT_IMAGE_RATIOS } from '@/ui/gifts';
import { useTheme } from '@/ui/theme';
import type { GiftCabinetRecord } from '../catalogue/records';

const BACKGROUND_IMAGES = {
  light: require('../../../assets/economy/cabinet/gift-item-bg.png') as number,
  dark: require('../../../assets/economy/cabinet/gift-item-bg-dark.png') as number,
};
/** The size of the background image. All positions below refer to this size. */
const BACKGROUND_SIZE = { width: 358, height: 152 };
/** The distances from the texts to the edges of the background image, in points. */
const TEXT_AREA = { left: 164, right: 18, top: 42, bottom: 26 };
/** The position of the gift in the background image, in points. */
const GIFT_POSITION = { left: 13, bottom: 12 };
/** The width of the gift, as a fraction of the background image's width. */
const GIFT_WIDTH_RATIO = 0.4;

/**
 * A text that ignores the user's text size, because it must fit into the background image. In
 * browsers, `[font-size:14px]` is a fixed size, unlike `text-[14px]`.
 */
const UnscaledText = ({ className, children }: { className?: string; children: string }) => (
  <Text
    allowFontScaling={false}
    className={cn('text-[#333333CC] [font-size:14px] [line-height:20px]', className)}
  >
    {children}
  </Text>
);

interface GiftNameAndImageProps {
  item: GiftCabinetRecord;
  /** The day on which the gift was given, counted from the beginning of the chat. */
  daysKnown: number;
  width: number;
}

export function GiftNameAndImage({ item, daysKnown, width }: GiftNameAndImageProps) {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  const storedName = useAtomValue(giftCodeToNameAtom)[item.productCode] ?? item.giftName;
  // Translate the stored name again, because the user may have changed the app's language since the
  // name was stored.
  const name = getLocalizedGiftName(item.productCode, storedName);
  const quotedName = t('「{{name}}」', { name });
  const scale = width / BACKGROUND_SIZE.width;

  return (
    <View
      style={{
        minHeight: BACKGROUND_SIZE.height * scale,
        paddingLeft: TEXT_AREA.left * scale,
        paddingRight: TEXT_AREA.right * scale,
        paddingTop: TEXT_AREA.top * scale,
        paddingBottom: TEXT_AREA.bottom * scale,
      }}
    >
      <Image
        source={BACKGROUND_IMAGES[colorScheme]}
        accessibilityLabel=""
        contentFit="fill"
        style={StyleSheet.absoluteFill}
      />
      <UnscaledText>{t('这是你们相识的第 {{days}} 天', { days: daysKnown })}</UnscaledText>
      {/* Some translations end with a space, for a gift's name in the same line. */}
      <UnscaledText>{t('你送了TA 一个').trim()}</UnscaledText>
      <UnscaledText
        className={cn(
          'font-bold text-[#FF6F9E] [font-size:16px] [line-height:24px]',
          // The left half of the mark 「 is blank, so move the text to the left to align it with the
          // other lines.
          quotedName.startsWith('「') && '-indent-2',
        )}
      >
        {quotedName}
      </UnscaledText>
      <Image
        source={getGiftImageAsset(item.giftId, 'cabinet')}
        accessibilityLabel=""
        style={{
          position: 'absolute',
          width: GIFT_WIDTH_RATIO * width,
          aspectRatio: GIFT_IMAGE_RATIOS.cabinet,
          left: GIFT_POSITION.left * scale,
          bottom: GIFT_POSITION.bottom * scale,
        }}
      />
    </View>
  );
}
