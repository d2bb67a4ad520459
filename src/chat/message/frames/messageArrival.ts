import { createContext, use, useEffect, useState } from 'react';
import { getServerTime } from '@/core/api/serverTime';
import type { LocalMessage } from '@/model';
import { useValueRecreatedOnKeyChange } from '@/ui/kit/useValueRecreatedOnKeyChange';

/**
 * Decides which messages of a chat are animated: those that were created while the chat is visible.
 * Older messages appear without an animation, even if they arrive late.
 */
function createMessageArrivalTracker() {
  /**
   * The time at which the chat became visible, or Infinity while the chat is hidden. Uses the
   * server's time, like `createdAt` of the messages.
   */
  let visibleSince = Infinity;
  /** Messages in this set are not animated again when the user scrolls back to them. */
  const animatedMessageIds = new Set<string>();
  return {
    start(): void {
      visibleSince = getServerTime();
    },
    stop(): void {
      visibleSince = Infinity;
      animatedMessageIds.clear();
    },
    shouldAnimate: ({ id, createdAt }: LocalMessage): boolean =>
      createdAt > visibleSince && !animatedMessageIds.has(id),
    markAsAnimated: (messageId: string) => void animatedMessageIds.add(messageId),
  };
}

type MessageArrivalTracker = ReturnType<typeof createMessageArrivalTracker>;

/** Message lists provide this context to their rows. Rows without this context are not animated. */
export const MessageArrivalTrackerContext = createContext<MessageArrivalTracker | null>(null);

/**
 * Turns on the animation of new messages while the chat is visible. Returns the value that the list
 * provides to its rows in `MessageArrivalTrackerContext`.
 */
export function useMessageArrivalTracker(isVisible: boolean): MessageArrivalTracker {
  const [arrivalTracker] = useState(createMessageArrivalTracker);
  useEffect(() => {
    if (!isVisible) return undefined;
    arrivalTracker.start();
    return () => arrivalTracker.stop();
  }, [arrivalTracker, isVisible]);
  return arrivalTracker;
}

/**
 * Returns whether the row of a message must appear with an animation, because the message is new.
 */
export function useShouldAnimateMessage(message: LocalMessage): boolean {
  const arrivalTracker = use(MessageArrivalTrackerContext);
  const { id } = message;
  // Ask only once for each message, and keep the answer. After `markAsAnimated`, it would be false,
  // and the running animation would stop.
  const isNew = useValueRecreatedOnKeyChange(
    id,
    () => arrivalTracker?.shouldAnimate(message) ?? false,
  );
  useEffect(() => {
    if (isNew) arrivalTracker?.markAsAnimated(id);
  }, [arrivalTracker, id, isNew]);
  return isNew;
}
