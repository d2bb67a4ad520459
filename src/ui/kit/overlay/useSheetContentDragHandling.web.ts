import { useEffect, type RefObject } from 'react';
import type { View, ViewProps } from 'react-native';

/** Minimum distance of a drag, in pixels. A shorter movement is a press. */
const MIN_DRAG_DISTANCE = 10;

/**
 * Whether a vertical drag on this element must scroll a part of the content, instead of moving the
 * sheet.
 */
function isInScrollView(touched: Element, content: Element): boolean {
  let element: Element | null = touched;
  while (element && element !== content) {
    const canScroll = /auto|scroll/.test(getComputedStyle(element).overflowY);
    if (canScroll && element.scrollHeight > element.clientHeight + 1) return true;
    element = element.parentElement;
  }
  return false;
}

/** Prevents a drag from pressing the button on which it starts. */
function ignoreClicksAfterDrags(sheet: HTMLElement, signal: AbortSignal): void {
  let start = { x: 0, y: 0 };
  const recordStart = (event: PointerEvent) => {
    start = { x: event.clientX, y: event.clientY };
  };
  const ignoreClickAfterDrag = (event: MouseEvent) => {
    // A key press on a button also fires a click event, with `detail` 0. That event has no
    // position, so it cannot be the end of a drag.
    if (event.detail === 0) return;
    const distance = Math.hypot(event.clientX - start.x, event.clientY - start.y);
    if (distance > MIN_DRAG_DISTANCE) event.stopPropagation();
  };
  // Use the capturing phase, so that these listeners run before those of the buttons.
  sheet.addEventListener('pointerdown', recordStart, { capture: true, signal });
  sheet.addEventListener('click', ignoreClickAfterDrag, { capture: true, signal });
}

/**
 * Makes drags in a sheet work like in other apps: a drag selects text in a field, scrolls a list,
 * and does not press the button on which it starts.
 *
 * On phones, this hook returns whether the finger is on a list (`isOnList`), and the sheet then
 * turns off its drag gesture. In browsers, `isOnList` is always false, because this hook prevents
 * drags on fields and lists from reaching that gesture.
 */
export function useSheetContentDragHandling(
  sheet: RefObject<View | null>,
  content: RefObject<View | null>,
): { isOnList: boolean } & Pick<ViewProps, 'onTouchStart' | 'onTouchEnd' | 'onTouchCancel'> {
  useEffect(() => {
    // On the web, refs contain DOM elements. Neither ref is null here, because the sheet always
    // renders the elements of `sheet` and `content`.
    const sheetElement = sheet.current as unknown as HTMLElement;
    const contentElement = content.current as unknown as HTMLElement;
    const listeners = new AbortController();
    const { signal } = listeners;

    // The gesture that moves the sheet listens on a parent of `contentElement`. So if a drag starts
    // on a field or list, stop the event before it reaches that parent.
    const keepDragInContent = (event: PointerEvent) => {
      const touched = event.target as Element;
      const isInField = touched.closest('input, textarea') !== null;
      if (isInField || isInScrollView(touched, contentElement)) event.stopPropagation();
    };
    contentElement.addEventListener('pointerdown', keepDragInContent, { signal });
    ignoreClicksAfterDrags(sheetElement, signal);
    return () => listeners.abort();
  }, [sheet, content]);
  return { isOnList: false };
}
