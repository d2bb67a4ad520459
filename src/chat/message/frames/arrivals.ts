import { useEffect, useState } from 'react';
import { getServerTime } from '@/core/api/serverTime';
import type { LocalMessage } from '@/model';

/** The time when the open chat became visible. Only messages after this time are animated. */
let visibleSince = Infinity;
/**
 * Ids of messages whose animation has started. These messages are not animated again when the user
 * scrolls back to them.
 */
const animatedMessageIds = new Set<string>();

/** Turns on the animation of new messages while the chat is visible. */
export function useArrivalAnimations(isVisible: boolean): void {
  useEffect(() => {
    if (!isVisible) return undefined;
    visibleSince = getServerTime();
    return () => {
      visibleSince = Infinity;
    };
  }, [isVisible]);
}

const hasJustArrived = ({ id, createdAt }: LocalMessage): boolean =>
  createdAt > visibleSince && !animatedMessageIds.has(id);

/**
 * Returns whether to animate the row's message. True for messages that have arrived while the chat
 * was visible.
 */
export function useIsArriving(message: LocalMessage): boolean {
  const { id } = message;
  const [row, setRow] = useState(() => ({ id, isArriving: hasJustArrived(message) }));
  const { isArriving } = row;
  useEffect(() => {
    if (isArriving) animatedMessageIds.add(id);
  }, [id, isArriving]);

  if (row.id === id) return isArriving;
  // The list has reused this row for another message, so calculate the value again.
  const nextRow = { id, isArriving: hasJustArrived(message) };
  setRow(nextRow);
  return nextRow.isArriving;
}
