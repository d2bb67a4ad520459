import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import type { FavoriteContentKind } from '@/store/favorites';
import { rgbToHex, useThemeContext, FIGMA_COLOR_TOKENS } from '@/ui/theme';
import { CLOUDS_PATH, CLOUD_SCALE, buildDotsPath, buildGridPath, STRIPES_PATH } from './patterns';

interface PatternProps {
  darkPatternOpacity?: number;
}

const DARK_OPACITY = 0.04;

/** Draws a pattern over the whole card, as soon as the size of the card is known. */
function MeasuredPattern({
  draw,
  ...path
}: { draw: (width: number, height: number) => string } & Pick<
  React.ComponentProps<typeof Path>,
  'fill' | 'stroke' | 'strokeWidth' | 'opacity'
>) {
  const [size, setSize] = useState({ width: 0, height: 0 });
  return (
    <View
      style={StyleSheet.absoluteFill}
      onLayout={({ nativeEvent: { layout } }) =>
        setSize({ width: layout.width, height: layout.height })
      }
    >
      {size.width > 0 ? (
        <Svg width={size.width} height={size.height}>
          <Path d={draw(size.width, size.height)} {...path} />
        </Svg>
      ) : null}
    </View>
  );
}

export function TextFavoriteBackground({ darkPatternOpacity = DARK_OPACITY }: PatternProps) {
  const { colorScheme, colors } = useThemeContext();
  const isDark = colorScheme === 'dark';
  return (
    <MeasuredPattern
      draw={buildGridPath}
      stroke={isDark ? FIGMA_COLOR_TOKENS.dark.primeContrastDark : rgbToHex(colors.surfaceMuted)}
      strokeWidth={0.5}
      opacity={isDark ? darkPatternOpacity : 1}
    />
  );
}

export function VoiceFavoriteBackground({ darkPatternOpacity = DARK_OPACITY }: PatternProps) {
  const isDark = useThemeContext().colorScheme === 'dark';
  return (
    <MeasuredPattern
      draw={buildDotsPath}
      fill="#F1B1C1"
      opacity={isDark ? darkPatternOpacity : 0.8 * 0.4}
    />
  );
}

export function FavoriteImageCardBackground({ darkPatternOpacity = DARK_OPACITY }: PatternProps) {
  const isDark = useThemeContext().colorScheme === 'dark';
  return (
    <Svg width="100%" height="100%" viewBox="0 0 435 690" preserveAspectRatio="none">
      <Path
        d={STRIPES_PATH}
        stroke="#E6E1CF"
        strokeWidth={3}
        opacity={isDark ? darkPatternOpacity : 0.2}
      />
    </Svg>
  );
}

export function TransferFavoriteBackground({ darkPatternOpacity = DARK_OPACITY }: PatternProps) {
  const isDark = useThemeContext().colorScheme === 'dark';
  return (
    <Svg width="100%" height="100%" viewBox="0 0 1400 700">
      <Path
        d={CLOUDS_PATH}
        transform={`scale(${CLOUD_SCALE})`}
        fill="none"
        stroke="#EEE3E1"
        strokeWidth={3.4}
        opacity={isDark ? darkPatternOpacity : 1}
      />
    </Svg>
  );
}

export const CARD_PATTERNS = {
  text: TextFavoriteBackground,
  voice: VoiceFavoriteBackground,
  image: FavoriteImageCardBackground,
  transfer: TransferFavoriteBackground,
} satisfies Record<FavoriteContentKind, unknown>;
