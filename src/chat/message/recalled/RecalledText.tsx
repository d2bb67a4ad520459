import { useState } from 'react';
import { ScrollView, View, type LayoutChangeEvent } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { getTextScale } from '@/ui/theme/textScale';
import { useBubbleColors } from '../style/useBubbleColors';

interface RecalledTextProps {
  content: string;
  onLineCount: (count: number) => void;
}

const LINE_HEIGHT = 24;
const MAX_LINES = 3;
const TEXT_WIDTH = 189;

/** The text of a recalled message. Texts of more than three lines scroll. */
export function RecalledText({ content, onLineCount }: RecalledTextProps) {
  const { otherBackgroundColor, otherBorderColor, otherTextColor } = useBubbleColors();
  const [lineCount, setLineCount] = useState(0);
  const lineHeight = LINE_HEIGHT * getTextScale();
  const maxHeight = MAX_LINES * lineHeight;

  // Calculate the number of lines from the height, because browsers do not support `onTextLayout`.
  const measureLines = ({ nativeEvent }: LayoutChangeEvent) => {
    const count = Math.round(nativeEvent.layout.height / lineHeight);
    setLineCount(count);
    if (count > 0) onLineCount(count);
  };

  const text = <ThemedText color={otherTextColor}>{content}</ThemedText>;
  return (
    <View
      className="overflow-hidden rounded-2xl rounded-tl-none border px-[14.5px] py-[7px]"
      style={[
        { backgroundColor: otherBackgroundColor, borderColor: otherBorderColor },
        lineCount > MAX_LINES && { height: maxHeight + 16 },
      ]}
    >
      <View
        aria-hidden
        className="absolute opacity-0"
        style={{ width: TEXT_WIDTH }}
        onLayout={measureLines}
      >
        {text}
      </View>
      {lineCount > MAX_LINES ? (
        <ScrollView
          nestedScrollEnabled
          showsVerticalScrollIndicator
          bounces={false}
          style={{ height: maxHeight, maxWidth: TEXT_WIDTH }}
        >
          {text}
        </ScrollView>
      ) : (
        text
      )}
    </View>
  );
}
