import { VoiceIcon } from '@/ui/icons';
import { WaveAnimation } from '@/ui/icons/WaveAnimation';

interface VoiceGlyphProps {
  isPlaying: boolean;
  color: string;
  size: number;
  waveHeight: number;
}

/** The icon of voice messages, or an animated waveform during playback. */
export const VoiceGlyph = ({ isPlaying, color, size, waveHeight }: VoiceGlyphProps) =>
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
