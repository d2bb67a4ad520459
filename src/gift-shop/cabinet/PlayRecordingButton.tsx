import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { PlayPauseIcon, VoiceIcon } from '@/ui/icons';
import { WaveAnimation } from '@/ui/icons/WaveAnimation';
import { Button, ThemedActivityIndicator } from '@/ui/kit';

const BUTTON_COLOR = '#ff90b5';
const HIT_SLOP = { top: 3, bottom: 3 };
const WAVE_ANIMATION_PROPS = { barCount: 5, barWidth: 2, minHeight: 6, maxHeight: 20 };

interface PlayRecordingButtonProps {
  /** The duration of the recording, in seconds. */
  duration?: number;
  isPlaying?: boolean;
  /** Whether the recording is loading after a press. */
  isWaiting?: boolean;
  onPress?: () => void;
}

export function PlayRecordingButton({
  duration,
  isPlaying = false,
  isWaiting = false,
  onPress,
}: PlayRecordingButtonProps) {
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
        <ThemedActivityIndicator size="small" color={BUTTON_COLOR} />
      ) : (
        <>
          <Text className="text-[15px]" style={{ fontFamily: 'Quicksand', color: BUTTON_COLOR }}>
            {seconds}
          </Text>
          {isPlaying ? (
            <WaveAnimation isActive color={BUTTON_COLOR} {...WAVE_ANIMATION_PROPS} />
          ) : (
            <VoiceIcon size={14} color={BUTTON_COLOR} />
          )}
          <PlayPauseIcon isPlaying={isPlaying} color={BUTTON_COLOR} />
        </>
      )}
    </Button>
  );
}
