import type { ReactNode } from 'react';
import { Text, View, type StyleProp, type ViewStyle } from 'react-native';
import { cn } from '@/core/app';
import { rgbToHex } from '../../theme/colorFormats';
import { useTheme } from '../../theme/useTheme';
import { formatBadgeCount } from './formatBadgeCount';

interface BadgeProps {
  count?: number;
  /**
   * What the badge shows: an empty dot, `count` ("number") or `children` ("custom"). The default is
   * "custom" if there are children, "number" if `count` is greater than 0, and "dot" otherwise.
   */
  variant?: 'dot' | 'number' | 'custom';
  size?: number;
  color?: string;
  children?: ReactNode;
  /** Replaces the default position at the upper right corner. */
  style?: StyleProp<ViewStyle>;
  className?: string;
}

const CORNER_POSITION: ViewStyle = { top: -4, right: -4 };

/** A round mark at the corner of its parent: a dot, a number, or custom content. */
export function Badge({
  count = 0,
  variant,
  size = 12,
  color,
  children,
  style = CORNER_POSITION,
  className,
}: BadgeProps) {
  const { colors } = useTheme();
  const counted = count > 0 ? 'number' : 'dot';
  const kind = variant ?? (children ? 'custom' : counted);
  return (
    <View
      className={cn(
        'absolute z-[999] items-center justify-center border-2 border-surface',
        className,
      )}
      style={[
        {
          minWidth: size,
          height: size,
          // Long numbers such as "99+" make the badge wider than a circle. Keep some space beside
          // their digits.
          paddingHorizontal: kind === 'number' ? 2 : 0,
          borderRadius: size / 2,
          backgroundColor: color ?? rgbToHex(colors.danger),
        },
        style,
      ]}
    >
      {kind === 'custom' ? children : null}
      {kind === 'number' && count > 0 ? (
        <Text
          allowFontScaling={false}
          numberOfLines={1}
          className="text-center [font-size:12px] font-bold [line-height:14px] text-white"
        >
          {formatBadgeCount(count)}
        </Text>
      ) : null}
    </View>
  );
}
