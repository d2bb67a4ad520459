import { ScrollView, StyleSheet, View } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { getTextScale } from '@/ui/theme/textScale';
import { useBubbleColors } from '../style/useBubbleColors';

interface RecalledMessageTextProps {
  content: string;
  /** Called with the number of lines. The modal has a larger margin above a single line. */
  onLineCountChange: (count: number) => void;
}

const LINE_HEIGHT = 24;
const MAX_LINES = 3;
export const MAX_RECALLED_BUBBLE_WIDTH = 220;
const BORDER_WIDTH = 1;
const HORIZONTAL_PADDING = 14.5;
const MAX_TEXT_WIDTH = MAX_RECALLED_BUBBLE_WIDTH - 2 * (BORDER_WIDTH + HORIZONTAL_PADDING);

/** The text of a recalled message. Texts of more than three lines scroll in their bubble. */
export function RecalledMessageText({ content, onLineCountChange }: RecalledMessageTextProps) {
  const { otherBackgroundColor, otherBorderColor, otherTextColor } = useBubbleColors();
  const lineHeight = LINE_HEIGHT * getTextScale();
  return (
    <View
      className="overflow-hidden rounded-2xl rounded-tl-none"
      style={[
        styles.bubble,
        { backgroundColor: otherBackgroundColor, borderColor: otherBorderColor },
      ]}
    >
      <ScrollView
        nestedScrollEnabled
        showsVerticalScrollIndicator
        bounces={false}
        className="grow-0"
        // Without a maximum width, browsers do not wrap long words such as links.
        style={{ maxHeight: MAX_LINES * lineHeight, maxWidth: MAX_TEXT_WIDTH }}
        // Calculate the number of lines from the height, because browsers do not support
        // `onTextLayout`.
        onContentSizeChange={(_width, height) => {
          const lineCount = Math.round(height / lineHeight);
          if (lineCount > 0) onLineCountChange(lineCount);
        }}
      >
        <ThemedText color={otherTextColor}>{content}</ThemedText>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  bubble: {
    borderWidth: BORDER_WIDTH,
    paddingHorizontal: HORIZONTAL_PADDING,
    paddingVertical: 7,
  },
});
