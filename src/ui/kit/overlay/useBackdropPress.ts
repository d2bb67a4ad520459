import { useEffect, useRef } from 'react';

const DOUBLE_PRESS_MS = 350;

/** Closes what stands before a backdrop, but not by the second half of the double press that opened it. */
export function useBackdropPress(onPress?: () => void): () => void {
  const openedAt = useRef(Infinity);
  useEffect(() => {
    openedAt.current = performance.now();
  }, []);
  return () => {
    if (performance.now() - openedAt.current > DOUBLE_PRESS_MS) onPress?.();
  };
}
