import { useMemo } from 'react';
import type { GestureResponderEvent, NativeTouchEvent } from 'react-native';
import { openMenuAtPress, type MenuOpener } from './openMenuAtPress';

/** The fields of browser events that React Native's types lack. */
type BrowserEvent = NativeTouchEvent & { type?: string; pointerType?: string };

/**
 * Prevents the click that browsers send when the finger lifts. That click would press an item of
 * the menu that has just opened.
 */
function preventClickAtTouchEnd(): void {
  const listeners = new AbortController();
  const options = { capture: true, signal: listeners.signal };
  const handleTouchEnd = (event: TouchEvent) => {
    event.preventDefault();
    listeners.abort();
  };
  window.addEventListener('touchend', handleTouchEnd, options);
  // If the system interrupts the touch, no click follows, so remove the listeners.
  window.addEventListener('touchcancel', () => listeners.abort(), options);
}

/**
 * The version for browsers: a long press, the right mouse button and the keyboard's menu key open
 * the menu.
 */
export function useMenuGestures(openMenu: MenuOpener) {
  return useMemo(
    () => ({
      onLongPress({ nativeEvent, currentTarget }: GestureResponderEvent) {
        // React Native Web passes the browser event with which the long press began. Call
        // `preventClickAtTouchEnd` only for touches. A long press with the mouse ends without a
        // `touchend` event, so the function would prevent the click of a later touch.
        const { type }: BrowserEvent = nativeEvent;
        if (type === 'touchstart') preventClickAtTouchEnd();
        openMenuAtPress(nativeEvent, currentTarget, openMenu);
      },
      onContextMenu(event: GestureResponderEvent) {
        const { nativeEvent, currentTarget } = event;
        event.preventDefault();
        // A surrounding view with a menu must not open its menu, too.
        event.stopPropagation();
        // Browsers on Android also send this event for a long press, which `onLongPress` handles.
        const { pointerType }: BrowserEvent = nativeEvent;
        if (pointerType !== 'touch') openMenuAtPress(nativeEvent, currentTarget, openMenu);
      },
    }),
    [openMenu],
  );
}
