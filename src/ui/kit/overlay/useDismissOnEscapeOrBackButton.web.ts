import { useEffect, useEffectEvent, type RefObject } from 'react';
import type { View } from 'react-native';
import { isCoveredByDialog } from './isCoveredByDialog';

/**
 * The version for browsers: calls `onDismiss` when the user presses Escape. Only the topmost
 * overlay handles the key.
 */
export function useDismissOnEscapeOrBackButton(
  overlay: RefObject<View | null>,
  onDismiss: () => void,
) {
  const request = useEffectEvent(onDismiss);
  useEffect(() => {
    const handleKey = (event: KeyboardEvent) => {
      const element = overlay.current as unknown as HTMLElement | null;
      if (event.key !== 'Escape' || event.isComposing) return;
      if (!element || isCoveredByDialog(element)) return;
      event.stopPropagation();
      request();
    };
    // Listen to `keyup`, as React Native's modals do. With `keydown`, one press could close two
    // overlays.
    window.addEventListener('keyup', handleKey, true);
    return () => window.removeEventListener('keyup', handleKey, true);
  }, [overlay]);
}
