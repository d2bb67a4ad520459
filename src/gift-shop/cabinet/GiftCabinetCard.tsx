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
import { GiftCommentBackground } from './GiftCommentBackground';
import { HeartVoiceAudioPlayer } from './HeartVoiceAudioPlayer';
import { PlayRecordingButton } from './PlayRecordingButton';

const BACKGROUND_IMAGES = {
  light: require('../../../assets/economy/cabinet/gift-item-bg.png') as number,
  dark: require('../../../assets/economy/cabinet/gift-item-bg-dark.png') as number,
};
/** The size of the background image. All positions in the card refer to this size. */
const BACKGROUND_SIZE = { width: 358, height: 152 };
const SIDE_PADDING = 16;
/** The text is dark in both colour schemes, because it is always on a light part of an image. */
const TEXT_COLOR_CLASS = 'text-[#333333CC]';

export interface GiftRecordWithDayNumber extends GiftCabinetRecord {
  /**
   * The day on which the gift was given, counted from the beginning of the chat with the role. The
   * first day is 1.
   */
  daysKnown: number;
}

interface GiftCabinetCardProps {
  item: GiftRecordWithDayNumber;
  /**
   * Whether this is the enlarged copy of a card that `HighlightOverlay` shows for a moment. The
   * copy ignores touches.
   */
  isInHighlightOverlay?: boolean;
  /** Called when the user plays the recording in which the role says thanks for the gift. */
  onPlayMessage?: (item: GiftRecordWithDayNumber) => void;
}

/** A gift that the user has given to a role, with the role's comment below. */
export function GiftCabinetCard({
  item,
  isInHighlightOverlay,
  onPlayMessage,
}: GiftCabinetCardProps) {
  const width = useAppWidth() - 2 * SIDE_PADDING;
  return (
    <View className="px-4 pb-[26px]">
      <ThemedText
        type="sm"
        // Hide the date in the copy, because the date of the original card is visible behind the
        // copy.
        className={cn('mb-2 text-center text-text/70', isInHighlightOverlay && 'opacity-0')}
      >
        {item.date}
      </ThemedText>
      <GiftNameAndImage item={item} width={width} />
      <GiftCommentBackground width={width}>
        <RoleCommentOnGift
          item={item}
          isInHighlightOverlay={isInHighlightOverlay}
          onPlay={() => onPlayMessage?.(item)}
        />
      </GiftCommentBackground>
    </View>
  );
}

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
    className={cn(TEXT_COLOR_CLASS, '[font-size:14px] [line-height:20px]', className)}
  >
    {children}
  </Text>
);

function GiftNameAndImage({ item, width }: { item: GiftRecordWithDayNumber; width: number }) {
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
      <UnscaledText>{t('这是你们相识的第 {{days}} 天', { days: item.daysKnown })}</UnscaledText>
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

const HeartIcon = () => (
  <Icon width={16} view={[24, 24]}>
    <Path
      d="M12 21.2C5.6 16.6 2 12.9 2 8.6A5.5 5.5 0 0 1 12 5.6A5.5 5.5 0 0 1 22 8.6C22 12.9 18.4 16.6 12 21.2Z"
      fill="#FF6F9E"
    />
  </Icon>
);

interface RoleCommentOnGiftProps extends Pick<
  GiftCabinetCardProps,
  'item' | 'isInHighlightOverlay'
> {
  onPlay: () => void;
}

/** The role's comment about the gift: a text and, if it is ready, a recording. */
function RoleCommentOnGift({ item, isInHighlightOverlay, onPlay }: RoleCommentOnGiftProps) {
  const { t } = useTranslation();
  const { heartVoiceAudioUrl: recordingUrl, heartVoiceAudioDuration: duration } = item;
  return (
    <>
      <View className="flex-row items-center gap-1.5">
        <HeartIcon />
        <Text className={cn('text-[14px] font-bold leading-5', TEXT_COLOR_CLASS)}>
          {t('TA的心声：')}
        </Text>
      </View>
      <Text className="mt-1.5 text-[15px] leading-[23px] text-[#333333B3]">
        {item.heartVoiceText}
      </Text>
      {recordingUrl ? (
        <>
          <View className="my-3.5 h-px bg-[#FFE9ED]" />
          {isInHighlightOverlay ? (
            <PlayRecordingButton duration={duration} />
          ) : (
            <HeartVoiceAudioPlayer url={recordingUrl} duration={duration} onPlay={onPlay} />
          )}
        </>
      ) : null}
    </>
  );
}
