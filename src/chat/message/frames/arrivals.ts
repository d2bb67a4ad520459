import { useEffect, useState } from 'react';
import { getServerTime } from '@/core/api/serverTime';
import type { LocalMessage } from '@/model';

/** When the open chat became visible. Only later messages are animated. */
let visibleSince = Infinity;
/** Messages that were animated. They are not animated again when the user scrolls back to them. */
const animatedMessageIds = new Set<string>();

/** Starts to animate new messages once the open chat is visible, and stops when it is hidden. */
export function useArrivalAnimations(isVisible: boolean): void {
  useEffect(() => {
    if (!isVisible) return undefined;
    visibleSince = getServerTime();
    return () => {
      visibleSince = Infinity;
    };
  }, [isVisible]);
}

const isNew = ({ id, createdAt }: LocalMessage): boolean =>
  createdAt > visibleSince && !animatedMessageIds.has(id);

/** Returns whether the row's message has arrived while the chat was visible. */
export function useIsArriving(message: LocalMessage): boolean {
  const { id } = message;
  const [row, setRow] = useState(() => ({ id, isArriving: isNew(message) }));
  const { isArriving } = row;
  useEffect(() => {
    if (isArriving) animatedMessageIds.add(id);
  }, [id, isArriving]);

  if (row.id === id) return isArriving;
  // The list has recycled this row for another message.
  const nextRow = { id, isArriving: isNew(message) };
  setRow(nextRow);
  return nextRow.isArriving;
}
