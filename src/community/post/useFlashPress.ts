import { useEffect, useRef, useState } from 'react';

const OPEN_MS = 40;
const FLASH_MS = 240;

type Timer = ReturnType<typeof setTimeout> | undefined;

/** Highlights an element that is pressed, and calls `onPress` shortly afterwards. */
export function useFlashPress(onPress: () => void) {
  const [isLit, setIsLit] = useState(false);
  const opening = useRef<Timer>(undefined);
  const dimming = useRef<Timer>(undefined);
  useEffect(
    () => () => {
      clearTimeout(opening.current);
      clearTimeout(dimming.current);
    },
    [],
  );

  function press(): void {
    if (opening.current) return;
    setIsLit(true);
    opening.current = setTimeout(() => {
      opening.current = undefined;
      onPress();
    }, OPEN_MS);
    clearTimeout(dimming.current);
    dimming.current = setTimeout(() => setIsLit(false), FLASH_MS);
  }
  return { isLit, press };
}
