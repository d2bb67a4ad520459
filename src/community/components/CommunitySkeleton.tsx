import { LinearGradient } from 'expo-linear-gradient';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { cn } from '@/core/app';
import { rgbToRgba, useTheme } from '@/ui/theme';

const ROW_LAYOUTS = {
  large: { height: 112, padding: 20, avatarSize: 48, barWidths: [120, '100%', '68%'] },
  small: { height: 96, padding: 16, avatarSize: 32, barWidths: [112, '100%', '66%'] },
} as const;

function SkeletonShimmer({ rowHeight }: { rowHeight: number }) {
  const { colors, colorScheme } = useTheme();
  // The shimmer has the colour of the screen's background, so it is visible only in front of the
  // placeholders.
  const [transparent, opaque] =
    colorScheme === 'dark'
      ? (['rgba(0, 0, 0, 0)', 'rgba(0, 0, 0, 0.25)'] as const)
      : ([rgbToRgba(colors.surface, 0), rgbToRgba(colors.surface, 0.9)] as const);
  const moveTo = (translateX: number) => ({ transform: [{ translateX }, { rotate: '-15deg' }] });
  return (
    <Animated.View
      style={{
        position: 'absolute',
        left: 0,
        width: 72,
        // The shimmer is rotated, so it must extend above and below the row.
        top: -rowHeight / 8,
        height: rowHeight * 1.25,
        // The distance is the same for all window widths, so that the speed is constant. In wide
        // windows, the shimmer does not reach the right end.
        animationName: { from: moveTo(-80), to: moveTo(420) },
        animationDuration: 800,
        animationTimingFunction: 'linear',
        animationIterationCount: 'infinite',
      }}
    >
      <LinearGradient
        colors={[transparent, opaque, transparent]}
        start={{ x: 0, y: 0.5 }}
        end={{ x: 1, y: 0.5 }}
        style={{ flex: 1 }}
      />
    </Animated.View>
  );
}

/** Placeholders for an avatar and three lines of text. */
function SkeletonRow({ size }: { size: keyof typeof ROW_LAYOUTS }) {
  const { height, padding, avatarSize, barWidths } = ROW_LAYOUTS[size];
  const isMotionReduced = useReducedMotion();
  return (
    <View
      className="w-full flex-row gap-3 overflow-hidden px-4"
      style={{ height, paddingTop: padding }}
    >
      <View
        className="rounded-full bg-surface-muted"
        style={{ width: avatarSize, height: avatarSize }}
      />
      <View className="min-w-0 flex-1 gap-2 pt-1">
        {barWidths.map((width, index) => (
          <View
            key={index}
            className="h-4 max-w-full rounded-md bg-surface-muted"
            style={{ width }}
          />
        ))}
      </View>
      {isMotionReduced ? null : <SkeletonShimmer rowHeight={height} />}
    </View>
  );
}

interface CommunitySkeletonProps {
  /** "large" for posts, "small" for comments. */
  size?: keyof typeof ROW_LAYOUTS;
  count?: number;
}

/** Placeholders for posts or comments that are being loaded. */
export function CommunitySkeleton({ size = 'large', count = 5 }: CommunitySkeletonProps) {
  const { t } = useTranslation();
  return (
    <View
      accessible
      role="progressbar"
      aria-label={t('加载中...')}
      className={cn('w-full overflow-hidden', size === 'large' && 'flex-1 pt-2')}
    >
      {Array.from({ length: count }, (_, index) => (
        <SkeletonRow key={index} size={size} />
      ))}
    </View>
  );
}
