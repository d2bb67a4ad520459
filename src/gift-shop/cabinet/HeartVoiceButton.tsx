import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { PlayPauseIcon, VoiceIcon } from '@/ui/icons';
import { WaveAnimation } from '@/ui/icons/WaveAnimation';
import { Button, ThemedActivityIndicator } from '@/ui/kit';

const COLOR = '#ff90b5';
const HIT_SLOP = { top: 3, bottom: 3 };
const WAVES = { barCount: 5, barWidth: 2, minHeight: 6, maxHeight: 20 };

interface HeartVoicePillProps {
  /** In seconds. */
  duration?: number;
  isPlaying?: boolean;
  /** Whether the recording is loading after a press. */
  isWaiting?: boolean;
  onPress?: () => void;
}

/** The button that plays a recording. */
export function HeartVoiceButton({
  duration,
  isPlaying = false,
  isWaiting = false,
  onPress,
}: HeartVoicePillProps) {
  const { t } = useTranslation();
  const seconds = `${duration ? Math.ceil(duration) : ''}"`;
  return (
    <Button
      accessibilityLabel={`${t('语音')} ${duration ? seconds : ''}`.trim()}
      aria-pressed={isPlaying}
      aria-busy={isWaiting}
      hitSlop={HIT_SLOP}
      className="touch-target min-h-[38px] min-w-[108px] gap-2.5 self-start rounded-full bg-[#fedde9] px-4"
      onPress={onPress}
    >
      {isWaiting ? (
        <ThemedActivityIndicator size="small" color={COLOR} />
      ) : (
        <>
          <Text className="text-[15px]" style={{ fontFamily: 'Quicksand', color: COLOR }}>
            {seconds}
          </Text>
          {isPlaying ? (
            <WaveAnimation isActive color={COLOR} {...WAVES} />
          ) : (
            <VoiceIcon size={14} color={COLOR} />
          )}
          <PlayPauseIcon isPlaying={isPlaying} color={COLOR} />
        </>
      )}
    </Button>
  );
}
