import { LinearGradient } from 'expo-linear-gradient';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { cn } from '@/core/app';
import { rgbToRgba, useTheme } from '@/ui/theme';

interface SkeletonLayout {
  height: number;
  /** The padding above and below the placeholders. */
  padding: number;
  avatarSize: number;
  firstBarWidth: number;
  /** The width of the last placeholder bar, as a fraction of the text column's width. */
  lastBarShare: number;
  highlight: { height: number; top: number };
}

const SKELETON_LAYOUTS = {
  large: {
    height: 112,
    padding: 20,
    avatarSize: 48,
    firstBarWidth: 120,
    lastBarShare: 0.68,
    highlight: { height: 140, top: -14 },
  },
  small: {
    height: 96,
    padding: 16,
    avatarSize: 32,
    firstBarWidth: 112,
    lastBarShare: 0.66,
    highlight: { height: 120, top: -12 },
  },
} satisfies Record<string, SkeletonLayout>;

const SIDE_PADDING = 16;
const AVATAR_GAP = 12;
const TEXT_BAR_LAYOUT = { height: 16, radius: 6, step: 24, top: 4 };

const HIGHLIGHT_WIDTH = 72;
const HIGHLIGHT_ANGLE = '-15deg';
/**
 * The highlight moves between these x positions, in points. The distance is the same for all window
 * widths, so that the speed is constant.
 */
const HIGHLIGHT_X_RANGE = { start: -80, end: 420 };

/** In points, relative to the row. */
interface PlaceholderLayout {
  x: number;
  y: number;
  width: number;
  height: number;
  radius: number;
}

/**
 * Returns the positions of the placeholders for an avatar and three lines of text. The positions
 * are relative to the whole row, because one highlight moves across all placeholders.
 */
function layOutPlaceholders(
  { padding, avatarSize, firstBarWidth, lastBarShare }: SkeletonLayout,
  width: number,
): PlaceholderLayout[] {
  const x = SIDE_PADDING + avatarSize + AVATAR_GAP;
  const columnWidth = Math.max(0, width - SIDE_PADDING - x);
  return [
    { x: SIDE_PADDING, y: padding, width: avatarSize, height: avatarSize, radius: avatarSize / 2 },
    ...[firstBarWidth, columnWidth, lastBarShare * columnWidth].map((barWidth, index) => ({
      x,
      y: padding + TEXT_BAR_LAYOUT.top + index * TEXT_BAR_LAYOUT.step,
      width: Math.min(barWidth, columnWidth),
      height: TEXT_BAR_LAYOUT.height,
      radius: TEXT_BAR_LAYOUT.radius,
    })),
  ];
}

/** Draws the part of the moving highlight that lies within one placeholder. */
function PlaceholderHighlight({
  shape,
  highlight,
}: {
  shape: PlaceholderLayout;
  highlight: SkeletonLayout['highlight'];
}) {
  const { colors } = useTheme();
  const transparent = rgbToRgba(colors.surface, 0);
  const moveTo = (offset: number) => ({
    transform: [{ translateX: offset - shape.x }, { rotate: HIGHLIGHT_ANGLE }],
  });
  return (
    <Animated.View
      style={{
        position: 'absolute',
        left: 0,
        top: highlight.top - shape.y,
        width: HIGHLIGHT_WIDTH,
        height: highlight.height,
        animationName: { from: moveTo(HIGHLIGHT_X_RANGE.start), to: moveTo(HIGHLIGHT_X_RANGE.end) },
        animationDuration: 800,
        animationTimingFunction: 'linear',
        animationIterationCount: 'infinite',
      }}
    >
      <LinearGradient
        colors={[transparent, rgbToRgba(colors.surface, 0.9), transparent]}
        start={{ x: 0, y: 0.5 }}
        end={{ x: 1, y: 0.5 }}
        style={{ flex: 1 }}
      />
    </Animated.View>
  );
}

function SkeletonRow({ layout, width }: { layout: SkeletonLayout; width: number }) {
  const isMotionReduced = useReducedMotion();
  return (
    <View className="w-full" style={{ height: layout.height }}>
      {layOutPlaceholders(layout, width).map((shape, index) => (
        <View
          key={index}
          className="absolute overflow-hidden bg-surface-muted"
          style={{
            left: shape.x,
            top: shape.y,
            width: shape.width,
            height: shape.height,
            borderRadius: shape.radius,
          }}
        >
          {isMotionReduced ? null : (
            <PlaceholderHighlight shape={shape} highlight={layout.highlight} />
          )}
        </View>
      ))}
    </View>
  );
}

interface CommunitySkeletonProps {
  /** "large" for posts, which fill the rest of the screen, and "small" for comments. */
  size?: keyof typeof SKELETON_LAYOUTS;
  count?: number;
}

/** Placeholders for posts or comments that are being loaded. */
export function CommunitySkeleton({ size = 'large', count = 5 }: CommunitySkeletonProps) {
  const { t } = useTranslation();
  const [width, setWidth] = useState(0);
  return (
    <View
      accessible
      role="progressbar"
      aria-label={t('加载中...')}
      className={cn('w-full overflow-hidden', size === 'large' && 'flex-1 pt-2')}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
    >
      {Array.from({ length: count }, (_, index) => (
        <SkeletonRow key={index} layout={SKELETON_LAYOUTS[size]} width={width} />
      ))}
    </View>
  );
}
