/*
 * Draws a row of `count` dots that ignores touches and gives the active one the theme's primary
 * colour.
 */
import { View } from 'react-native';
import { rgbToHex, useTheme } from '@/ui/theme';

export function PageDots({ count, activeIndex }: { count: number; activeIndex: number }) {
  const { colors } = useTheme();
  // An index past the end selects the last dot: with 3 dots, index 5 becomes 2.
  const active = Math.min(activeIndex, count - 1);
  return (
    <View pointerEvents="none" className="flex-row justify-center gap-1.5">
      {Array.from({ length: count }, (_, index) => (
        <View
          key={index}
          className="h-2 w-2 rounded-full"
          style={{
            backgroundColor:
              index === active ? rgbToHex(colors.primary) : 'rgba(255, 255, 255, 0.4)',
          }}
        />
      ))}
    </View>
  );
}
