import { useEffect, useRef } from 'react';

const DOUBLE_PRESS_MS = 350;

/**
 * Returns the press handler of a backdrop. It ignores the second press of a double press that has
 * opened the modal.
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
