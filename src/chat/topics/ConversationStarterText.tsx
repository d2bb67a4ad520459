import { ScrollView, View } from 'react-native';
import { OverlayGradient, ThemedText } from '@/ui/kit';
import { TOPIC_COLORS } from './topicStyle';
import { useScrollOverflow } from './useScrollOverflow';

const MAX_HEIGHT = 500;
/**
 * If no more than this distance is left to scroll, the text counts as fully scrolled, and its edge
 * is not faded.
 */
const SCROLL_END_TOLERANCE_PX = 5;
const FADE_HEIGHT = 50;

const FADE_COLOR = 'rgb(231, 208, 216)';
const TRANSPARENT_FADE_COLOR = 'rgba(231, 208, 216, 0)';

/**
 * The scrollable text of a topic. The upper or lower edge is faded while the user can scroll
 * further in that direction.
 */
export function ConversationStarterText({ content }: { content: string }) {
  const { hasMoreAbove, hasMoreBelow, scrollProps } = useScrollOverflow(SCROLL_END_TOLERANCE_PX);

  return (
    <View
      className="w-full shrink overflow-hidden rounded-3xl bg-white/25"
      style={{ boxShadow: '0 4px 16px #7033461A' }}
    >
      <ScrollView
        className="shrink grow-0"
        style={{ maxHeight: MAX_HEIGHT }}
        contentContainerClassName="p-5"
        {...scrollProps}
      >
        <ThemedText type="lg" className="font-semibold" color={TOPIC_COLORS.text}>
          {content}
        </ThemedText>
      </ScrollView>
      {hasMoreAbove ? <FadedEdge edge="top" /> : null}
      {hasMoreBelow ? <FadedEdge edge="bottom" /> : null}
    </View>
  );
}

const FadedEdge = ({ edge }: { edge: 'top' | 'bottom' }) => (
  <OverlayGradient
    colors={
      edge === 'top' ? [FADE_COLOR, TRANSPARENT_FADE_COLOR] : [TRANSPARENT_FADE_COLOR, FADE_COLOR]
    }
    style={{ position: 'absolute', left: 0, right: 0, [edge]: 0, height: FADE_HEIGHT }}
  />
);
