import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Path } from 'react-native-svg';
import { cn } from '@/core/app';
import { Icon } from '@/ui/icons/Icon';
import { ThemedText, useAppWidth } from '@/ui/kit';
import type { GiftCabinetRecord } from '../catalogue/records';
import { GiftCommentBackground } from './GiftCommentBackground';
import { GiftNameAndImage } from './GiftNameAndImage';
import { HeartVoiceAudioPlayer } from './HeartVoiceAudioPlayer';
import { PlayRecordingButton } from './PlayRecordingButton';

const SIDE_PADDING = 16;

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

const HeartIcon = () => (
  <Icon width={16} view={[24, 24]}>
    <Path
      d="M12 21.2C5.6 16.6 2 12.9 2 8.6A5.5 5.5 0 0 1 12 5.6A5.5 5.5 0 0 1 22 8.6C22 12.9 18.4 16.6 12 21.2Z"
      fill="#FF6F9E"
    />
  </Icon>
);

/**
 * A gift that the user has given to a role. Below the gift are the role's comment and, if it is
 * ready, a recording.
 */
export function GiftCabinetCard({
  item,
  isInHighlightOverlay,
  onPlayMessage,
}: GiftCabinetCardProps) {
  const { t } = useTranslation();
  const width = useAppWidth() - 2 * SIDE_PADDING;
  const { heartVoiceAudioUrl: recordingUrl, heartVoiceAudioDuration: duration } = item;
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
      <GiftNameAndImage item={item} daysKnown={item.daysKnown} width={width} />
      <GiftCommentBackground width={width}>
        <View className="flex-row items-center gap-1.5">
          <HeartIcon />
          <Text className="text-[14px] font-bold leading-5 text-[#333333CC]">
            {t('TA的心声：')}
          </Text>
        </View>
        <Text className="mt-1.5 text-[15px] leading-[23px] text-[#333333B3]">
          {item.heartVoiceText}
        </Text>
        {recordingUrl ? <View className="my-3.5 h-px bg-[#FFE9ED]" /> : null}
        {recordingUrl && isInHighlightOverlay ? <PlayRecordingButton duration={duration} /> : null}
        {recordingUrl && !isInHighlightOverlay ? (
          <HeartVoiceAudioPlayer
            url={recordingUrl}
            duration={duration}
            onPlay={() => onPlayMessage?.(item)}
          />
        ) : null}
      </GiftCommentBackground>
    </View>
  );
}
