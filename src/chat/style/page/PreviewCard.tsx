import type { ReactNode } from 'react';
import { View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { ChatGround } from './ChatGround';
import { SectionTitle } from './SectionTitle';

interface PreviewCardProps {
  title: string;
  /** Names what is shown; another look fades in. */
  look: string;
  /** A row for the role's bubble and one for the user's. */
  children: ReactNode;
}

const APPEARS = { animationName: { from: { opacity: 0.2 } }, animationDuration: 150 };

/** Shows what has been chosen as it will look in the chat. */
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
