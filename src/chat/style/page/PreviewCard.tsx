import type { ReactNode } from 'react';
import { View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { ChatBackgroundView } from './ChatBackgroundView';
import { SectionTitle } from './SectionTitle';

interface PreviewCardProps {
  title: string;
  /** The key of the previewed style. When it changes, the new preview fades in. */
  styleKey: string;
  /** The rows of the sample chat: one with the role's bubble, and one with the user's. */
  children: ReactNode;
}

const FADE_IN = { animationName: { from: { opacity: 0.2 } }, animationDuration: 150 };

/** A preview of the selected style in a sample chat. */
export function PreviewCard({ title, styleKey, children }: PreviewCardProps) {
  const isMotionReduced = useReducedMotion();
  return (
    <View>
      <SectionTitle title={title} />
      <ChatBackgroundView className="mx-4 mb-2 rounded-3xl px-4 py-5">
        <Animated.View
          key={styleKey}
          style={isMotionReduced ? undefined : FADE_IN}
          className="gap-4"
        >
          {children}
        </Animated.View>
      </ChatBackgroundView>
    </View>
  );
}
