import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { ThemedText } from '@/ui/kit';
import { useBubbleColors } from '../style/useBubbleColors';

interface RecalledTextProps {
  content: string;
  onLineCount: (count: number) => void;
}

const LINE_HEIGHT = 24;
const MOST_LINES = 3;
const TEXT_WIDTH = 189;

/** Words that the role took back. Long ones scroll in a bubble of fixed height. */
export function RecalledText({ content, onLineCount }: RecalledTextProps) {
  const { otherBackgroundColor, otherBorderColor, otherTextColor } = useBubbleColors();
  const [lineCount, setLineCount] = useState(0);
  useEffect(() => {
    if (lineCount) onLineCount(lineCount);
  }, [lineCount, onLineCount]);

  const text = <ThemedText color={otherTextColor}>{content}</ThemedText>;
  return (
    <View
      className="overflow-hidden rounded-2xl rounded-tl-none border px-[14.5px] py-[7px]"
      style={[
        { backgroundColor: otherBackgroundColor, borderColor: otherBorderColor },
        lineCount > MOST_LINES && { height: 88 },
      ]}
    >
      <View
        aria-hidden
        className="absolute opacity-0"
        style={{ width: TEXT_WIDTH }}
        // Browsers do not tell the number of lines.
        onLayout={({ nativeEvent }) =>
          setLineCount(Math.round(nativeEvent.layout.height / LINE_HEIGHT))
        }
      >
        {text}
      </View>
      {lineCount > MOST_LINES ? (
        <ScrollView
          nestedScrollEnabled
          showsVerticalScrollIndicator
          bounces={false}
          style={{ height: 72, maxWidth: TEXT_WIDTH }}
        >
          {text}
        </ScrollView>
      ) : (
        text
      )}
    </View>
  );
}
