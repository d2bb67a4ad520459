import type { ReactNode } from 'react';
import { View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { useMessageContext } from '../MessageContext';
import { useShouldAnimateMessage } from './messageArrival';
import { ChatUnreadDivider } from './ChatUnreadDivider';
import { TimeMsgTag } from './TimeMsgTag';

const createEntryAnimation = (opacity: number) => ({
  animationName: { from: { opacity, transform: [{ translateY: 8 }] } },
  animationDuration: 200,
  animationTimingFunction: 'ease-out' as const,
});

/**
 * The animations with which new messages appear, by sender. The user's own messages begin half
 * visible, so that users see their text immediately.
 */
const ENTRY_ANIMATIONS = {
  user: createEntryAnimation(0.5),
  assistant: createEntryAnimation(0),
  system: createEntryAnimation(0),
};

/**
 * The frame of a message row. Shows the date and the unread divider above the message if necessary.
 */
export function MessageRowFrame({ children }: { children: ReactNode }) {
  const { message, showTimeMsg, showUnreadDivider } = useMessageContext();
  const isMotionReduced = useReducedMotion();
  const isArriving = useShouldAnimateMessage(message) && !isMotionReduced;
  const content = (
    <>
      {showTimeMsg ? <TimeMsgTag time={message.createdAt} /> : null}
      {showUnreadDivider ? <ChatUnreadDivider /> : null}
      {children}
    </>
  );
  return isArriving ? (
    <Animated.View
      key={message.id}
      id={message.id}
      className="pb-4"
      style={ENTRY_ANIMATIONS[message.role]}
    >
      {content}
    </Animated.View>
  ) : (
    <View id={message.id} className="pb-4">
      {content}
    </View>
  );
}
