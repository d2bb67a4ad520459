import type { ReactNode } from 'react';
import { View } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';

interface RewardTableCellProps {
  children: ReactNode;
  /** If omitted, the cell fills the rest of the row. */
  width?: number;
  /** The colour of the line at the right edge. If omitted, there is no line. */
  dividerColor?: string;
  isHeader?: boolean;
  color?: string;
}

export const RewardTableCell = ({
  children,
  width,
  dividerColor,
  isHeader = false,
  color,
}: RewardTableCellProps) => (
  <View
    className="justify-center px-2 py-2"
    style={[
      width ? { width } : { flex: 1 },
      dividerColor ? { borderRightWidth: 1, borderRightColor: dividerColor } : null,
    ]}
  >
    <ThemedText
      type="sm"
      color={color}
      numberOfLines={isHeader ? 1 : undefined}
      className="text-center"
      style={{ fontWeight: isHeader ? '600' : '400', lineHeight: scaleFontSizeInBrowsers(16) }}
    >
      {children}
    </ThemedText>
  </View>
);
