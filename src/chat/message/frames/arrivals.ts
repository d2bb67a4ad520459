import { useEffect, useState } from 'react';
import { getServerTime } from '@/core/api/serverTime';
import type { LocalMessage } from '@/model';

/** What was written before the open chat could be seen has been there all along. */
let openedAt = Infinity;
/** Whoever scrolls away and back does not see it arrive again. */
const arrived = new Set<string>();

/** Tells from when on, and for how long, the messages of the open chat can be seen to arrive. */
export function useArrivals(isSeen: boolean): void {
  useEffect(() => {
    if (!isSeen) return undefined;
    openedAt = getServerTime();
    return () => {
      openedAt = Infinity;
    };
  }, [isSeen]);
}

const isNew = ({ id, createdAt }: LocalMessage): boolean =>
  createdAt > openedAt && !arrived.has(id);

/** Whether the row's message has come while the user was looking. */
export function useIsArriving(message: LocalMessage): boolean {
  const [row, setRow] = useState(() => ({ id: message.id, isArriving: isNew(message) }));
  const { id } = message;
  const { isArriving } = row;
  useEffect(() => {
    if (isArriving) arrived.add(id);
  }, [id, isArriving]);
  if (row.id === id) return isArriving;
  // The list gives a row that has scrolled away to another message.
  const next = { id, isArriving: isNew(message) };
  setRow(next);
  return next.isArriving;
}
