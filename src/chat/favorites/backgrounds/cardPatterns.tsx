import { useState, type ComponentProps, type ComponentType } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import type { FavoriteContentKind } from '@/store/favorites';
import { rgbToHex, useThemeContext, FIGMA_COLOR_TOKENS } from '@/ui/theme';
import {
  CLOUDS_SVG_PATH,
  CLOUD_PATTERN_SCALE,
  CLOUDS_VIEW_BOX,
  buildDotsSvgPath,
  buildGridSvgPath,
  STRIPES_SVG_PATH,
  STRIPES_VIEW_BOX,
} from './patterns';

/*
 * The patterns on the cards of favourites. The grid and the dots have a fixed size, so larger cards
 * show more of them. The stripes and the clouds are scaled to the size of the card.
 *
 * In the light theme, each pattern has its own opacity. In the dark theme, all patterns are equally
 * faint, unless `darkPatternOpacity` is set.
 */

interface PatternProps {
  darkPatternOpacity?: number;
}

const DARK_OPACITY = 0.04;

function usePatternOpacity({ light, dark = DARK_OPACITY }: { light: number; dark?: number }) {
  const { colorScheme } = useThemeContext();
  return colorScheme === 'dark' ? dark : light;
}

interface CardPatternProps extends Pick<
  ComponentProps<typeof Path>,
  'fill' | 'stroke' | 'strokeWidth' | 'opacity'
> {
  /** Returns the pattern as SVG path data, for a card of the given size. */
  draw: (width: number, height: number) => string;
}

/** Draws a pattern over the whole card, as soon as the size of the card is known. */
function CardPattern({ draw, ...path }: CardPatternProps) {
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

/** A grid of thin lines, for the cards of favourite texts. */
export function TextFavoriteBackground({ darkPatternOpacity }: PatternProps) {
  const { colorScheme, colors } = useThemeContext();
  const opacity = usePatternOpacity({ light: 1, dark: darkPatternOpacity });
  const isDark = colorScheme === 'dark';
  return (
    <CardPattern
      draw={buildGridSvgPath}
      stroke={isDark ? FIGMA_COLOR_TOKENS.dark.primeContrastDark : rgbToHex(colors.surfaceMuted)}
      strokeWidth={0.5}
      opacity={opacity}
    />
  );
}

/** Rows of dots, for the cards of favourite voice messages. */
export function VoiceFavoriteBackground({ darkPatternOpacity }: PatternProps) {
  const opacity = usePatternOpacity({ light: 0.32, dark: darkPatternOpacity });
  return <CardPattern draw={buildDotsSvgPath} fill="#F1B1C1" opacity={opacity} />;
}

/** Vertical stripes, for the cards of favourite images. */
export function FavoriteImageCardBackground({ darkPatternOpacity }: PatternProps) {
  const opacity = usePatternOpacity({ light: 0.2, dark: darkPatternOpacity });
  return (
    <View style={StyleSheet.absoluteFill}>
      <Svg width="100%" height="100%" viewBox={STRIPES_VIEW_BOX} preserveAspectRatio="none">
        <Path d={STRIPES_SVG_PATH} stroke="#E6E1CF" strokeWidth={3} opacity={opacity} />
      </Svg>
    </View>
  );
}

/** Outlines of clouds, for the cards of favourite transfers. */
export function TransferFavoriteBackground({ darkPatternOpacity }: PatternProps) {
  const opacity = usePatternOpacity({ light: 1, dark: darkPatternOpacity });
  return (
    <View style={StyleSheet.absoluteFill}>
      <Svg width="100%" height="100%" viewBox={CLOUDS_VIEW_BOX}>
        <Path
          d={CLOUDS_SVG_PATH}
          transform={`scale(${CLOUD_PATTERN_SCALE})`}
          fill="none"
          stroke="#EEE3E1"
          strokeWidth={3.4}
          opacity={opacity}
        />
      </Svg>
    </View>
  );
}

/**
 * The patterns on the cards of favourites, by the type of the message. Each pattern fills its parent,
 * behind the card's content.
 */
export const CARD_PATTERNS = {
  text: TextFavoriteBackground,
  voice: VoiceFavoriteBackground,
  image: FavoriteImageCardBackground,
  transfer: TransferFavoriteBackground,
} satisfies Record<FavoriteContentKind, ComponentType<PatternProps>>;
