import { useEffect, useRef } from 'react';
import type { View } from 'react-native';

const STEPS: Record<string, number | undefined> = { ArrowDown: 1, ArrowUp: -1 };

/**
 * Puts the focus on a menu's first entry when it opens, and lets the arrow keys walk through them.
 * What it gives for an entry's place belongs to that entry's Pressable.
 */
export function useMenuFocus(count: number, isOpen = true) {
  const entries = useRef<(View | null)[]>([]);
  useEffect(() => {
    if (isOpen) entries.current[0]?.focus();
  }, [isOpen]);

  return (place: number) => ({
    ref: (entry: View | null) => {
      entries.current[place] = entry;
    },
    onKeyDown: (event: { key: string; preventDefault: () => void }) => {
      const step = STEPS[event.key];
      if (!step) return;
      event.preventDefault();
      entries.current.at((place + step) % count)?.focus();
    },
  });
}
