import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';

const PAUSE_MS = 600;

/** Leads to another screen once, however often it is pressed before that screen has come. */
export function useLeaveOnce(): (leave: () => void) => void {
  const isLeaving = useRef(false);
  useFocusEffect(
    useCallback(() => {
      isLeaving.current = false;
    }, []),
  );
  return (leave) => {
    if (isLeaving.current) return;
    isLeaving.current = true;
    setTimeout(() => {
      isLeaving.current = false;
    }, PAUSE_MS);
    leave();
  };
}
