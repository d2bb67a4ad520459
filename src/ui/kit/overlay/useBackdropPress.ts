import { useEffect, useRef } from 'react';

const DOUBLE_PRESS_MS = 350;

/**
 * Returns the press handler of a backdrop. If a double press has opened the modal, the handler
 * ignores the second press.
 */
export function useBackdropPress(onPress?: () => void): () => void {
  const openedAt = useRef(Infinity);
  useEffect(() => {
    openedAt.current = performance.now();
  }, []);
  return () => {
    if (performance.now() - openedAt.current > DOUBLE_PRESS_MS) onPress?.();
  };
}
