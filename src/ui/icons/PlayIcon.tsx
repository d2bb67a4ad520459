import { View } from 'react-native';
import { rgbToHex, useTheme } from '../theme';
import { PlayPauseIcon } from './money/shopGlyphs';
import { WaveAnimation } from './WaveAnimation';

/** Shows a play triangle or, while a sample plays, moving bars. */
export function PlayIcon({ playing }: { playing: boolean }) {
  const color = rgbToHex(useTheme().colors.primary);
  return (
    <View className="h-6 w-6 items-center justify-center">
      {playing ? (
        <WaveAnimation
          isActive
          color={color}
          barCount={3}
          barWidth={2.4}
          maxHeight={16}
          minHeight={5}
        />
      ) : (
        <PlayPauseIcon isPlaying={false} size={18} />
      )}
    </View>
  );
}
