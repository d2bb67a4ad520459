import { useEffect, useRef } from 'react';

const DOUBLE_PRESS_MS = 350;

/**
 * Returns the press handler of a modal's backdrop. Ignores presses just after the modal has opened,
 * because the second press of a double press would close the modal again.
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
