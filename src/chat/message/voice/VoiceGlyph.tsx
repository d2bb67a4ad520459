import { VoiceIcon } from '@/ui/icons';
import { WaveAnimation } from '@/ui/icons/WaveAnimation';

interface VoiceGlyphProps {
  isPlaying: boolean;
  color: string;
  size: number;
  waveHeight: number;
}

/** The sign of a voice, and waves in its place while it plays. */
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
