/*
 * Draws animated grey placeholders for a loading list. The outer component measures its width and
 * passes it to the rows, which compute the absolute position of a circle and three bars from it.
 * Each of these shapes clips its own copy of a moving highlight, and the copies are aligned so
 * that they look like one band crossing the row.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { cn } from '@/core/app';
import { rgbToRgba, useTheme } from '@/ui/theme';

interface Look {
  height: number;
  /** The padding above and below the placeholders. */
  space: number;
  circle: number;
  firstBar: number;
  /** The width relative to the text column. */
  lastBar: number;
  /**
   * The band is placed relative to the row and extends beyond it at both ends, because it is
   * tilted. For `large`, it runs from -14 to 126 in a row of height 112.
   */
  band: { height: number; top: number };
}

/**
 * `satisfies` checks the entries but keeps the literal keys, from which the `size` prop takes its
 * type.
 */
const LOOKS = {
  large: {
    height: 112,
    space: 20,
    circle: 48,
    firstBar: 120,
    lastBar: 0.68,
    band: { height: 140, top: -14 },
  },
  small: {
    height: 96,
    space: 16,
    circle: 32,
    firstBar: 112,
    lastBar: 0.66,
    band: { height: 120, top: -12 },
  },
} satisfies Record<string, Look>;

const SIDE = 16;
const GAP = 12;
const BAR = { height: 16, radius: 6, step: 24, top: 4 };

interface Shape {
  x: number;
  y: number;
  width: number;
  height: number;
  radius: number;
}

/**
 * Computes the circle and the bars in the row's coordinates. With `large` and a width of 390, the
 * bars start at x = 76 and the column is 298 wide, so they are 120, 298 and about 203 wide, at y =
 * 24, 48 and 72.
 */
function getShapes({ space, circle, firstBar, lastBar }: Look, width: number): Shape[] {
  const x = SIDE + circle + GAP;
  // Before the first layout the width is 0. The clamp then gives bars of width 0 instead of a
  // negative width.
  const column = Math.max(0, width - SIDE - x);
  return [
    { x: SIDE, y: space, width: circle, height: circle, radius: circle / 2 },
    ...[firstBar, column, lastBar * column].map((length, at) => ({
      x,
      y: space + BAR.top + at * BAR.step,
      width: Math.min(length, column),
      height: BAR.height,
      radius: BAR.radius,
    })),
  ];
}

/** The part of the moving highlight that is visible in one placeholder. */
function Shimmer({ shape, band }: { shape: Shape; band: Look['band'] }) {
  const { colors } = useTheme();
  // Subtracting `shape.x` turns a position in the row into one in the placeholder, so all copies
  // agree. The translation comes before the rotation to keep the movement horizontal.
  const at = (offset: number) => ({
    transform: [{ translateX: offset - shape.x }, { rotate: '-15deg' }],
  });
  return (
    <Animated.View
      style={{
        position: 'absolute',
        left: 0,
        top: band.top - shape.y,
        width: 72,
        height: band.height,
        animationName: { from: at(-80), to: at(420) },
        animationDuration: 800,
        animationTimingFunction: 'linear',
        animationIterationCount: 'infinite',
      }}
    >
      <LinearGradient
        colors={[0, 0.9, 0].map((alpha) => rgbToRgba(colors.surface, alpha)) as [string, string]}
        start={{ x: 0, y: 0.5 }}
        end={{ x: 1, y: 0.5 }}
        style={{ flex: 1 }}
      />
    </Animated.View>
  );
}

function SkeletonRow({ look, width }: { look: Look; width: number }) {
  // With reduced motion, the placeholders stay but the highlight is left out.
  const isStill = useReducedMotion();
  return (
    <View className="w-full" style={{ height: look.height }}>
      {getShapes(look, width).map((shape, at) => (
        <View
          key={at}
          className="absolute overflow-hidden bg-surface-muted"
          style={{
            left: shape.x,
            top: shape.y,
            width: shape.width,
            height: shape.height,
            borderRadius: shape.radius,
          }}
        >
          {isStill ? null : <Shimmer shape={shape} band={look.band} />}
        </View>
      ))}
    </View>
  );
}

interface CommunitySkeletonProps {
  size?: keyof typeof LOOKS;
  count?: number;
}

/** Placeholders for posts or comments that are being loaded. */
export function CommunitySkeleton({ size = 'large', count = 5 }: CommunitySkeletonProps) {
  const { t } = useTranslation();
  // Stays 0 until `onLayout` reports the real width, so at first only the circles are visible.
  const [width, setWidth] = useState(0);
  return (
    <View
      accessible
      role="progressbar"
      aria-label={t('加载中...')}
      className={cn('w-full overflow-hidden', size === 'large' && 'flex-1 pt-2')}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
    >
      {Array.from({ length: count }, (_, at) => (
        <SkeletonRow key={at} look={LOOKS[size]} width={width} />
      ))}
    </View>
  );
}
