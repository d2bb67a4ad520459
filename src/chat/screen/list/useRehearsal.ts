import { startTransition, useEffect, useState } from 'react';
import type { LocalMessage } from '@/model';
import { useIsPainted } from '@/ui/kit/useIsPainted';

const SIDES = ['user', 'assistant', 'user', 'assistant'] as const;
const rows = SIDES.map((role, at): LocalMessage => ({
  id: `rehearsal-${at}`,
  role,
  content: '…',
  createdAt: 0,
  syncStatus: 'synced',
}));

let isOver = false;

/**
 * What the screen that is kept ready draws once, out of sight. What rows need has been read and
 * compiled by then, so that the first chat after a start opens as quickly as those after it.
 */
export function useRehearsal(isKeptReady: boolean): LocalMessage[] | undefined {
  const [isOn, setIsOn] = useState(false);
  const isReady = useIsPainted(isKeptReady);
  const isDone = useIsPainted(isOn);
  useEffect(() => {
    if (isReady && !isOver) startTransition(() => setIsOn(!isDone));
    isOver ||= isDone;
  }, [isReady, isDone]);
  return isOn && isKeptReady ? rows : undefined;
}
