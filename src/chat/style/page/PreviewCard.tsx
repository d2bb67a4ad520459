import type { ReactNode } from 'react';
import { View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { ChatBackgroundView } from './ChatBackgroundView';
import { SectionTitle } from './SectionTitle';

interface PreviewCardProps {
  title: string;
  /** The key of the style in the preview. When the key changes, the new preview fades in. */
  styleKey: string;
  /** The two rows of the sample chat: a bubble of the role and a bubble of the user. */
  children: ReactNode;
}

const FADE_IN = { animationName: { from: { opacity: 0.2 } }, animationDuration: 150 };

/** A sample chat that previews the selected style. */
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
