import { useEffect, type RefObject } from 'react';
import type { ScrollView } from 'react-native';

function keep(event: PointerEvent) {
  const { scrollHeight, clientHeight } = event.currentTarget as HTMLElement;
  if (scrollHeight > clientHeight + 1) event.stopPropagation();
}

/** A press in a body that scrolls begins no drag of the card around it. */
export function useOwnDrags(scroller: RefObject<ScrollView | null>): void {
  useEffect(() => {
    const element = scroller.current?.getScrollableNode() as HTMLElement | undefined;
    element?.addEventListener('pointerdown', keep);
    return () => element?.removeEventListener('pointerdown', keep);
  }, [scroller]);
}
