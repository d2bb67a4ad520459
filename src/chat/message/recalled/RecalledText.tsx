import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { getTextScale } from '@/ui/theme/textScale';
import { useBubbleColors } from '../style/useBubbleColors';

interface RecalledTextProps {
  content: string;
  onLineCount: (count: number) => void;
}

const LINE_HEIGHT = 24;
const MOST_LINES = 3;
const TEXT_WIDTH = 189;

/** Words that the role took back. Long ones scroll in a bubble of three lines. */
export function RecalledText({ content, onLineCount }: RecalledTextProps) {
  const { otherBackgroundColor, otherBorderColor, otherTextColor } = useBubbleColors();
  const [lineCount, setLineCount] = useState(0);
  const lineHeight = LINE_HEIGHT * getTextScale();
  const mostHeight = MOST_LINES * lineHeight;
  useEffect(() => {
    if (lineCount) onLineCount(lineCount);
  }, [lineCount, onLineCount]);

  const text = <ThemedText color={otherTextColor}>{content}</ThemedText>;
  return (
    <View
      className="overflow-hidden rounded-2xl rounded-tl-none border px-[14.5px] py-[7px]"
      style={[
        { backgroundColor: otherBackgroundColor, borderColor: otherBorderColor },
        lineCount > MOST_LINES && { height: mostHeight + 16 },
      ]}
    >
      <View
        aria-hidden
        className="absolute opacity-0"
        style={{ width: TEXT_WIDTH }}
        // Browsers do not tell the number of lines.
        onLayout={({ nativeEvent }) =>
          setLineCount(Math.round(nativeEvent.layout.height / lineHeight))
        }
      >
        {text}
      </View>
      {lineCount > MOST_LINES ? (
        <ScrollView
          nestedScrollEnabled
          showsVerticalScrollIndicator
          bounces={false}
          style={{ height: mostHeight, maxWidth: TEXT_WIDTH }}
        >
          {text}
        </ScrollView>
      ) : (
        text
      )}
    </View>
  );
}
