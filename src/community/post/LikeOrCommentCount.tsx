import { Text } from 'react-native';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';

/** Class names for a button in the action row, with the minimum size of a touch target. */
export const ACTION_BUTTON_CLASS = 'min-h-11 min-w-11 flex-row items-center gap-1.5';

export function LikeOrCommentCount({ count }: { count: number }) {
  const { colorScheme } = useTheme();
  return (
    <Text
      allowFontScaling={false}
      className="text-[13px] leading-4"
      style={{ color: FIGMA_COLOR_TOKENS[colorScheme].primeContrastDark80 }}
    >
      {count}
    </Text>
  );
}
