import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import type { SheetContentDragAreaProps } from './sheetContentDragAreaProps';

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
 * Prevents drags on text fields and lists from moving the sheet. These drags select text or scroll
 * the list instead.
 */
function ignoreDragsOnFieldsAndLists(content: HTMLElement, signal: AbortSignal): void {
  const handlePointerDown = (event: PointerEvent) => {
    const touched = event.target as Element;
    const isInField = touched.closest('input, textarea') !== null;
    // The gesture that moves the sheet listens on the parent of `content`, so the event must not
    // reach the parent.
    if (isInField || isInScrollView(touched, content)) event.stopPropagation();
  };
  content.addEventListener('pointerdown', handlePointerDown, { signal });
}

/** Prevents a drag from pressing the button on which it starts. */
function ignoreClicksAfterDrags(content: HTMLElement, signal: AbortSignal): void {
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
  content.addEventListener('pointerdown', recordStart, { capture: true, signal });
  content.addEventListener('click', ignoreClickAfterDrag, { capture: true, signal });
}

/**
 * Lets the user drag a sheet by its content in browsers. A drag on a text field or a scrollable
 * list selects text or scrolls the list instead.
 */
export function SheetContentDragArea({
  createDragGesture,
  canDrag,
  children,
}: SheetContentDragAreaProps) {
  const view = useRef<View>(null);
  useEffect(() => {
    // On the web, refs contain DOM elements.
    const content = view.current as unknown as HTMLElement;
    const listeners = new AbortController();
    ignoreDragsOnFieldsAndLists(content, listeners.signal);
    ignoreClicksAfterDrags(content, listeners.signal);
    return () => listeners.abort();
  }, []);
  return (
    <GestureDetector gesture={createDragGesture(canDrag)}>
      {/* `GestureDetector` attaches the gesture to this outer view. */}
      <View className="shrink">
        <View ref={view} className="shrink">
          {children}
        </View>
      </View>
    </GestureDetector>
  );
}
