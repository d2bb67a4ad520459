import { useEffect, useRef, useState } from 'react';

const ON_PRESS_DELAY_MS = 40;
const HIGHLIGHT_MS = 240;

type TimeoutId = ReturnType<typeof setTimeout> | undefined;

/**
 * Highlights an element that is pressed, and calls `onPress` shortly afterwards, so that the
 * highlight is visible first. Ignores further presses in between.
 */
export function usePressHighlight(onPress: () => void) {
  const [isHighlighted, setIsHighlighted] = useState(false);
  const pressTimer = useRef<TimeoutId>(undefined);
  const highlightTimer = useRef<TimeoutId>(undefined);
  useEffect(
    () => () => {
      clearTimeout(pressTimer.current);
      clearTimeout(highlightTimer.current);
    },
    [],
  );

  function handlePress(): void {
    if (pressTimer.current) return;
    pressTimer.current = setTimeout(() => {
      pressTimer.current = undefined;
      onPress();
    }, ON_PRESS_DELAY_MS);

    setIsHighlighted(true);
    clearTimeout(highlightTimer.current);
    highlightTimer.current = setTimeout(() => setIsHighlighted(false), HIGHLIGHT_MS);
  }
  return { isHighlighted, handlePress };
}
