import { useState, type ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { getTextScale } from '@/ui/theme/textScale';
import { useBubbleColors } from '../style/useBubbleColors';

interface RecalledTextProps {
  content: string;
  /** Called with the number of lines. The modal has a larger margin above a single line. */
  onLineCount: (count: number) => void;
}

const LINE_HEIGHT = 24;
const MAX_LINES = 3;
/** The max width of a bubble, in points. */
export const MAX_BUBBLE_WIDTH = 220;
const BORDER_WIDTH = 1;
const PADDING = { horizontal: 14.5, vertical: 7 };
const MAX_TEXT_WIDTH = MAX_BUBBLE_WIDTH - 2 * (PADDING.horizontal + BORDER_WIDTH);

interface LineCounterProps {
  children: ReactNode;
  lineHeight: number;
  onCount: (count: number) => void;
}

/**
 * An invisible copy of a text, which only counts the lines. The number is calculated from the
 * height, because browsers do not support `onTextLayout`.
 */
const LineCounter = ({ children, lineHeight, onCount }: LineCounterProps) => (
  <View
    aria-hidden
    className="absolute opacity-0"
    style={{ width: MAX_TEXT_WIDTH }}
    onLayout={({ nativeEvent }) => onCount(Math.round(nativeEvent.layout.height / lineHeight))}
  >
    {children}
  </View>
);

/** The text of a recalled message. Texts of more than three lines scroll. */
export function RecalledText({ content, onLineCount }: RecalledTextProps) {
  const { otherBackgroundColor, otherBorderColor, otherTextColor } = useBubbleColors();
  const [lineCount, setLineCount] = useState(0);
  const lineHeight = LINE_HEIGHT * getTextScale();
  const maxHeight = MAX_LINES * lineHeight;

  const updateLineCount = (count: number) => {
    setLineCount(count);
    if (count > 0) onLineCount(count);
  };

  const text = <ThemedText color={otherTextColor}>{content}</ThemedText>;
  return (
    <View
      className="overflow-hidden rounded-2xl rounded-tl-none"
      style={[
        styles.bubble,
        { backgroundColor: otherBackgroundColor, borderColor: otherBorderColor },
        lineCount > MAX_LINES && { height: maxHeight + 2 * (PADDING.vertical + BORDER_WIDTH) },
      ]}
    >
      <LineCounter lineHeight={lineHeight} onCount={updateLineCount}>
        {text}
      </LineCounter>
      {lineCount > MAX_LINES ? (
        <ScrollView
          nestedScrollEnabled
          showsVerticalScrollIndicator
          bounces={false}
          style={{ height: maxHeight, maxWidth: MAX_TEXT_WIDTH }}
        >
          {text}
        </ScrollView>
      ) : (
        text
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  bubble: {
    borderWidth: BORDER_WIDTH,
    paddingHorizontal: PADDING.horizontal,
    paddingVertical: PADDING.vertical,
  },
});
