import { useEffect, type RefObject } from 'react';
import type { View, ViewProps } from 'react-native';

/** Minimum distance of a drag, in pixels. A shorter movement is a press. */
const MIN_DRAG_DISTANCE = 10;

/** Whether the touched element is in a part of the content that can scroll vertically. */
function isInScrollView(touched: Element, content: Element): boolean {
  let element: Element | null = touched;
  while (element && element !== content) {
    const canScroll = /auto|scroll/.test(getComputedStyle(element).overflowY);
    if (canScroll && element.scrollHeight > element.clientHeight + 1) return true;
    element = element.parentElement;
  }
  return false;
}

/**
 * Decides what a drag does in the browser. Selecting text in a field and scrolling a list do not
 * move the sheet, and a drag that starts on a button does not press the button.
 */
export function useSheetTouches(
  sheet: RefObject<View | null>,
  content: RefObject<View | null>,
): { isOnList: boolean } & Pick<ViewProps, 'onTouchStart' | 'onTouchEnd' | 'onTouchCancel'> {
  useEffect(() => {
    const sheetElement = sheet.current as unknown as HTMLElement;
    const contentElement = content.current as unknown as HTMLElement;
    let start = { x: 0, y: 0 };
    const handlePointerDown = (event: PointerEvent) => {
      start = { x: event.clientX, y: event.clientY };
      if ((event.target as Element).closest('input, textarea')) event.stopPropagation();
    };
    // Listen in the bubbling phase, so that gestures within the list receive the event first.
    const keepWithinList = (event: PointerEvent) => {
      if (isInScrollView(event.target as Element, contentElement)) event.stopPropagation();
    };
    const ignoreClickAfterDrag = (event: MouseEvent) => {
      // A press by keyboard also causes a click event, with `detail` 0. That event has no position,
      // so it cannot be the end of a drag.
      if (event.detail === 0) return;
      const distance = Math.hypot(event.clientX - start.x, event.clientY - start.y);
      if (distance > MIN_DRAG_DISTANCE) event.stopPropagation();
    };
    sheetElement.addEventListener('pointerdown', handlePointerDown, true);
    contentElement.addEventListener('pointerdown', keepWithinList);
    sheetElement.addEventListener('click', ignoreClickAfterDrag, true);
    return () => {
      sheetElement.removeEventListener('pointerdown', handlePointerDown, true);
      contentElement.removeEventListener('pointerdown', keepWithinList);
      sheetElement.removeEventListener('click', ignoreClickAfterDrag, true);
    };
  }, [sheet, content]);
  return { isOnList: false };
}
