import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { Fade, ThemedText } from '@/ui/kit';
import { TOPIC_COLORS } from './topicLook';

const MAX_HEIGHT = 500;
/** So near to an end the text counts as being there. */
const TOLERANCE = 5;
const FADE_HEIGHT = 50;

const VEIL = 'rgb(231, 208, 216)';
const CLEAR = 'rgba(231, 208, 216, 0)';

/** A topic in full. Where it goes on beyond its card, it fades out. */
export function TopicText({ content }: { content: string }) {
  const [height, setHeight] = useState(0);
  const [textHeight, setTextHeight] = useState(0);
  const [offset, setOffset] = useState(0);
  const isLong = textHeight > height + 1;
  const goesOnAbove = isLong && offset > TOLERANCE;
  const goesOnBelow = isLong && offset + height < textHeight - TOLERANCE;

  return (
    <View
      className="w-full shrink overflow-hidden rounded-3xl bg-white/25"
      style={{ boxShadow: '0 4px 16px #7033461A' }}
    >
      <ScrollView
        className="shrink grow-0"
        style={{ maxHeight: MAX_HEIGHT }}
        contentContainerClassName="p-5"
        scrollEventThrottle={16}
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        onContentSizeChange={(_, contentHeight) => setTextHeight(contentHeight)}
        onScroll={({ nativeEvent }) => setOffset(nativeEvent.contentOffset.y)}
      >
        <ThemedText type="lg" className="font-semibold" color={TOPIC_COLORS.text}>
          {content}
        </ThemedText>
      </ScrollView>
      {goesOnAbove ? <EdgeFade edge="top" /> : null}
      {goesOnBelow ? <EdgeFade edge="bottom" /> : null}
    </View>
  );
}

const EdgeFade = ({ edge }: { edge: 'top' | 'bottom' }) => (
  <Fade
    colors={edge === 'top' ? [VEIL, CLEAR] : [CLEAR, VEIL]}
    style={{ position: 'absolute', left: 0, right: 0, [edge]: 0, height: FADE_HEIGHT }}
  />
);
