import { useEffect, useRef } from 'react';
import type { View } from 'react-native';

export type MenuFocusProps = ReturnType<ReturnType<typeof useMenuFocus>>;

const FOCUS_STEP_BY_KEY: Record<string, number | undefined> = { ArrowDown: 1, ArrowUp: -1 };

/**
 * Focuses the first item of a menu when the menu opens, and moves the focus with the arrow keys.
 * Returns a function that returns the props of the item at an index.
 */
export function useMenuFocus(itemCount: number, isOpen = true) {
  const items = useRef<(View | null)[]>([]);
  useEffect(() => {
    if (isOpen) items.current[0]?.focus();
  }, [isOpen]);

  return (index: number) => ({
    ref: (item: View | null) => {
      items.current[index] = item;
    },
    onKeyDown: (event: { key: string; preventDefault: () => void }) => {
      const step = FOCUS_STEP_BY_KEY[event.key];
      if (!step) return;
      event.preventDefault();
      // For the index -1, `at` returns the last item. So the up arrow moves the focus from the
      // first item to the last.
      items.current.at((index + step) % itemCount)?.focus();
    },
  });
}
