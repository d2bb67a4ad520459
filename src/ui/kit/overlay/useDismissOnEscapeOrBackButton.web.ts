import { useEffect, useEffectEvent, type RefObject } from 'react';
import type { View } from 'react-native';

/**
 * Whether another dialog covers the overlay. Each dialog covers those that come before it in the
 * document.
 */
const isCovered = (overlay: HTMLElement) =>
  Array.from(document.querySelectorAll('[aria-modal="true"]')).some(
    (dialog) =>
      dialog !== overlay &&
      !dialog.contains(overlay) &&
      overlay.compareDocumentPosition(dialog) & Node.DOCUMENT_POSITION_FOLLOWING,
  );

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
      if (event.key !== 'Escape' || event.isComposing || !element || isCovered(element)) return;
      event.stopPropagation();
      request();
    };
    // Listen to `keyup`, as React Native's modals do. With `keydown`, one press could close two
    // overlays.
    window.addEventListener('keyup', handleKey, true);
    return () => window.removeEventListener('keyup', handleKey, true);
  }, [overlay]);
}
