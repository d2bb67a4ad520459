/*
 * Stops a press inside a scrollable element from reaching its ancestors, through a `pointerdown`
 * listener that is attached after mounting and removed on cleanup.
 */
import { useEffect, type RefObject } from 'react';
import type { ScrollView } from 'react-native';

function stopPropagationIfScrollable(event: PointerEvent) {
  const { scrollHeight, clientHeight } = event.currentTarget as HTMLElement;
  // Content of 301 pixels in a 300-pixel element does not count as scrollable, but 302 does.
  if (scrollHeight > clientHeight + 1) event.stopPropagation();
}

/** Prevents the card from moving when the user drags its content to scroll. */
export function useStopDragPropagation(scroller: RefObject<ScrollView | null>): void {
  useEffect(() => {
    const element = scroller.current?.getScrollableNode() as HTMLElement | undefined;
    element?.addEventListener('pointerdown', stopPropagationIfScrollable);
    return () => element?.removeEventListener('pointerdown', stopPropagationIfScrollable);
  }, [scroller]);
}
