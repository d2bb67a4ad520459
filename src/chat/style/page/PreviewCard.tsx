import type { ReactNode } from 'react';
import { View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { ChatGround } from './ChatGround';
import { SectionTitle } from './SectionTitle';

interface PreviewCardProps {
  title: string;
  /** Identifies the previewed style. When it changes, the new preview fades in. */
  look: string;
  /** One row with the role's bubble, and one with the user's. */
  children: ReactNode;
}

const APPEARS = { animationName: { from: { opacity: 0.2 } }, animationDuration: 150 };

/** A preview of the selected style in a sample chat. */
export function PreviewCard({ title, look, children }: PreviewCardProps) {
  const isStill = useReducedMotion();
  return (
    <View>
      <SectionTitle title={title} />
      <ChatGround className="mx-4 mb-2 rounded-3xl px-4 py-5">
        <Animated.View key={look} style={isStill ? undefined : APPEARS} className="gap-4">
          {children}
        </Animated.View>
      </ChatGround>
    </View>
  );
}
