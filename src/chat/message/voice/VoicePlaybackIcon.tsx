import { VoiceIcon } from '@/ui/icons';
import { WaveAnimation } from '@/ui/icons/WaveAnimation';

interface VoicePlaybackIconProps {
  isPlaying: boolean;
  color: string;
  size: number;
  waveHeight: number;
}

/** The icon of a voice message. Replaced by an animated waveform during playback. */
export const VoicePlaybackIcon = ({
  isPlaying,
  color,
  size,
  waveHeight,
}: VoicePlaybackIconProps) =>
  isPlaying ? (
    <WaveAnimation
      isActive
      color={color}
      barCount={5}
      barWidth={2}
      minHeight={6}
      maxHeight={waveHeight}
    />
  ) : (
    <VoiceIcon size={size} color={color} />
  );
