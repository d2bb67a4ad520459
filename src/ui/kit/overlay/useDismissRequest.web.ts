import { useEffect, useEffectEvent, type RefObject } from 'react';
import type { View } from 'react-native';

/** Whether another dialog stands over this one: it is drawn later, and not around it. */
const isCovered = (overlay: HTMLElement) =>
  Array.from(document.querySelectorAll('[aria-modal="true"]')).some(
    (dialog) =>
      dialog !== overlay &&
      !dialog.contains(overlay) &&
      overlay.compareDocumentPosition(dialog) & Node.DOCUMENT_POSITION_FOLLOWING,
  );

/** Hears the Escape key while the overlay is on top, and keeps it from what stands below. */
export function useDismissRequest(overlay: RefObject<View | null>, onRequest: () => void) {
  const request = useEffectEvent(onRequest);
  useEffect(() => {
    const hear = (event: KeyboardEvent) => {
      const element = overlay.current as unknown as HTMLElement | null;
      if (event.key !== 'Escape' || event.isComposing || !element || isCovered(element)) return;
      event.stopPropagation();
      request();
    };
    // Modals of the platform listen to the key's release, so both must hear it there.
    window.addEventListener('keyup', hear, true);
    return () => window.removeEventListener('keyup', hear, true);
  }, [overlay]);
}
