import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';
import { AnimatedHighlightBackground } from '../../message/frames/AnimatedHighlightBackground';
import { useSearchScreenColors } from './useSearchScreenColors';

/** The padding to the left and to the right of each result, in points. */
export const RESULT_PADDING = 16;

interface PressableResultProps {
  selected: boolean;
  /**
   * Whether to draw a line above the row. Only the first row needs this line, because each row has
   * a line below it.
   */
  showTopDivider?: boolean;
  className?: string;
  onPress: () => void;
  children: ReactNode;
}

/** A search result that can be pressed. Flashes when the user selects it. */
export function PressableResult({
  selected,
  showTopDivider,
  className,
  onPress,
  children,
}: PressableResultProps) {
  const { background, line } = useSearchScreenColors();
  const divider = <View className="h-px" style={{ backgroundColor: line }} />;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      className="hover:bg-text/5 focus-visible:-outline-offset-2"
    >
      <AnimatedHighlightBackground
        active={selected}
        backgroundColor={background}
        holdDuration={400}
      />
      {showTopDivider ? <View className="mx-4">{divider}</View> : null}
      <View className={className} style={{ paddingHorizontal: RESULT_PADDING }}>
        {children}
      </View>
      <View className="mx-4">{divider}</View>
    </Pressable>
  );
}
