import { useEffect, type RefObject } from 'react';
import type { ScrollView } from 'react-native';

function stopIfScrollable(event: PointerEvent) {
  const { scrollHeight, clientHeight } = event.currentTarget as HTMLElement;
  if (scrollHeight > clientHeight + 1) event.stopPropagation();
}

/** Keeps a drag that scrolls the content from also moving the card around the content. */
export function useStopDragPropagation(scroller: RefObject<ScrollView | null>): void {
  useEffect(() => {
    const element = scroller.current?.getScrollableNode() as HTMLElement | undefined;
    element?.addEventListener('pointerdown', stopIfScrollable);
    return () => element?.removeEventListener('pointerdown', stopIfScrollable);
  }, [scroller]);
}
