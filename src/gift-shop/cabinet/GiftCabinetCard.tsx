import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Path } from 'react-native-svg';
import { cn } from '@/core/app';
import { giftCodeToNameAtom, useAtomValue } from '@/core/state';
import { getGiftImageAsset, getLocalizedGiftName, GIFT_IMAGE_RATIOS } from '@/ui/gifts';
import { Icon } from '@/ui/icons/Icon';
import { ThemedText, useAppWidth } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import type { GiftCabinetRecord } from '../catalogue/records';
import { CabinetDrawer } from './CabinetDrawer';
import { HeartVoiceAudioPlayer } from './HeartVoiceAudioPlayer';
import { HeartVoiceButton } from './HeartVoiceButton';

const BACKGROUND_IMAGES = {
  light: require('../../../assets/economy/cabinet/gift-item-bg.png') as number,
  dark: require('../../../assets/economy/cabinet/gift-item-bg-dark.png') as number,
};
/** The size of the background image. All positions in the card refer to this size. */
const BACKGROUND_SIZE = { width: 358, height: 152 };
const SIDE_PADDING = 16;
/** These texts must fit into the background image, so they ignore the system's font size. */
const TEXT_CLASS = 'text-[#333333CC] [font-size:14px] [line-height:20px]';

export interface CabinetGift extends GiftCabinetRecord {
  /**
   * On which day of the chat with the role the gift was given. The first day of the chat counts as
   * 1.
   */
  daysKnown: number;
}

interface GiftCabinetCardProps {
  item: CabinetGift;
  /**
   * Called when the user plays the role's recording. Omitted in the highlighted copy of a card,
   * which ignores touches.
   */
  onPlayMessage?: (item: CabinetGift) => void;
}

const HeartIcon = () => (
  <Icon width={16} view={[24, 24]}>
    <Path
      d="M12 21.2C5.6 16.6 2 12.9 2 8.6A5.5 5.5 0 0 1 12 5.6A5.5 5.5 0 0 1 22 8.6C22 12.9 18.4 16.6 12 21.2Z"
      fill="#FF6F9E"
    />
  </Icon>
);

/** Shows a gift, and the role's comment about the gift below. */
export function GiftCabinetCard({ item, onPlayMessage }: GiftCabinetCardProps) {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  const storedName = useAtomValue(giftCodeToNameAtom)[item.productCode] ?? item.giftName;
  // The stored name may be in an old language, because it was stored when the shop was last opened.
  const name = getLocalizedGiftName(item.productCode, storedName);
  const [openingBracket = '', closingBracket = ''] = t('「」');
  const width = useAppWidth() - 2 * SIDE_PADDING;
  const scale = width / BACKGROUND_SIZE.width;
  const { heartVoiceAudioUrl: url, heartVoiceAudioDuration: duration } = item;

  return (
    <View className="px-4 pb-[26px]">
      <ThemedText
        type="sm"
        // Hide the date in the highlighted copy of the card, because the date of the original card
        // is visible behind the copy.
        className={cn('mb-2 text-center text-text/70', !onPlayMessage && 'opacity-0')}
      >
        {item.date}
      </ThemedText>
      <View
        style={{
          minHeight: BACKGROUND_SIZE.height * scale,
          paddingLeft: 164 * scale,
          paddingRight: 18 * scale,
          paddingTop: 42 * scale,
          paddingBottom: 26 * scale,
        }}
      >
        <Image
          source={BACKGROUND_IMAGES[colorScheme]}
          accessibilityLabel=""
          contentFit="fill"
          style={StyleSheet.absoluteFill}
        />
        <Text allowFontScaling={false} className={TEXT_CLASS}>
          {t('这是你们相识的第 {{days}} 天', { days: item.daysKnown })}
        </Text>
        <Text allowFontScaling={false} className={TEXT_CLASS}>
          {t('你送了TA 一个').trim()}
        </Text>
        <Text
          allowFontScaling={false}
          className={cn(
            'font-bold text-[#FF6F9E] [font-size:16px] [line-height:24px]',
            // The left half of the bracket 「 is blank, so move the text to the left to align it
            // with the other lines.
            openingBracket === '「' && '-indent-2',
          )}
        >
          {openingBracket + name + closingBracket}
        </Text>
        <Image
          source={getGiftImageAsset(item.giftId, 'cabinet')}
          accessibilityLabel=""
          style={{
            position: 'absolute',
            width: 0.4 * width,
            aspectRatio: GIFT_IMAGE_RATIOS.cabinet,
            left: 13 * scale,
            bottom: 12 * scale,
          }}
        />
      </View>
      <CabinetDrawer width={width}>
        <View className="flex-row items-center gap-1.5">
          <HeartIcon />
          <Text className="text-[14px] font-bold leading-5 text-[#333333CC]">
            {t('TA的心声：')}
          </Text>
        </View>
        <Text className="mt-1.5 text-[15px] leading-[23px] text-[#333333B3]">
          {item.heartVoiceText}
        </Text>
        {url ? (
          <>
            <View className="my-3.5 h-px bg-[#FFE9ED]" />
            {onPlayMessage ? (
              <HeartVoiceAudioPlayer
                url={url}
                duration={duration}
                onPlay={() => onPlayMessage(item)}
              />
            ) : (
              <HeartVoiceButton duration={duration} />
            )}
          </>
        ) : null}
      </CabinetDrawer>
    </View>
  );
}
