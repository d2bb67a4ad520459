import { useEffect, type RefObject } from 'react';
import type { View, ViewProps } from 'react-native';

const DRAG_DISTANCE = 10;

/** Whether this stands in something within the content that scrolls up and down. */
function isInList(touched: Element, content: Element): boolean {
  for (let at: Element | null = touched; at && at !== content; at = at.parentElement) {
    const scrolls = /auto|scroll/.test(getComputedStyle(at).overflowY);
    if (scrolls && at.scrollHeight > at.clientHeight + 1) return true;
  }
  return false;
}

/**
 * Keeps the meanings of a drag apart: marking text in a field or scrolling a list does not move the
 * sheet, and a drag that happens to begin on a button does not press it.
 */
export function useSheetPointer(
  sheet: RefObject<View | null>,
  content: RefObject<View | null>,
): { isOnList: boolean } & Pick<ViewProps, 'onTouchStart' | 'onTouchEnd' | 'onTouchCancel'> {
  useEffect(() => {
    const element = sheet.current as unknown as HTMLElement;
    const inner = content.current as unknown as HTMLElement;
    let start = { x: 0, y: 0 };
    const down = (event: PointerEvent) => {
      start = { x: event.clientX, y: event.clientY };
      if ((event.target as Element).closest('input, textarea')) event.stopPropagation();
    };
    // On its way up, so that what moves within the list still hears of it.
    const keepInList = (event: PointerEvent) => {
      if (isInList(event.target as Element, inner)) event.stopPropagation();
    };
    const click = (event: MouseEvent) => {
      // A press by keyboard has no place and no detail.
      if (event.detail === 0) return;
      const moved = Math.hypot(event.clientX - start.x, event.clientY - start.y);
      if (moved > DRAG_DISTANCE) event.stopPropagation();
    };
    element.addEventListener('pointerdown', down, true);
    inner.addEventListener('pointerdown', keepInList);
    element.addEventListener('click', click, true);
    return () => {
      element.removeEventListener('pointerdown', down, true);
      inner.removeEventListener('pointerdown', keepInList);
      element.removeEventListener('click', click, true);
    };
  }, [sheet, content]);
  return { isOnList: false };
}
