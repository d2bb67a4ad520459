import type { GestureResponderEvent, NativeTouchEvent } from 'react-native';
import { measureViewOnScreen, type ScreenFrame } from './measureViewOnScreen';

/**
 * The position of a press in the window, and the position and size of the pressed view, in points.
 */
export interface PressPoint {
  x: number;
  y: number;
  target?: ScreenFrame;
}

type MenuOpener = (point: PressPoint) => void;

/**
 * The view that each touch has pressed. On phones, the event of a long press does not contain the
 * view, but has the same `nativeEvent` object as the start of the touch. So the view is stored when
 * the touch begins. If several nested views have a menu, the innermost view is stored.
 */
const touchedViewByEvent = new WeakMap<object, GestureResponderEvent['currentTarget']>();

function openMenuAtPress(
  { nativeEvent, currentTarget }: GestureResponderEvent,
  openMenu: MenuOpener,
): void {
  const point = { x: nativeEvent.pageX, y: nativeEvent.pageY };
  const view = currentTarget ?? touchedViewByEvent.get(nativeEvent);
  if (view) measureViewOnScreen(view, (target) => openMenu({ ...point, target }));
  else openMenu(point);
}

/**
 * Ignores the click that browsers send when the finger lifts. That click would press an item of the
 * menu that has just opened.
 */
function ignoreNextClick(): void {
  const listeners = new AbortController();
  const options = { capture: true, signal: listeners.signal };
  const preventClick = (event: TouchEvent) => {
    event.preventDefault();
    listeners.abort();
  };
  window.addEventListener('touchend', preventClick, options);
  // If the system interrupts the touch, no click follows, so remove the listeners.
  window.addEventListener('touchcancel', () => listeners.abort(), options);
}

/** In browsers, `nativeEvent` has more fields than on phones. */
type NativeOrBrowserEvent = NativeTouchEvent & { type?: string; pointerType?: string };

/**
 * Returns props for a view that opens a menu on a long press. In browsers, the right mouse button
 * and the keyboard's menu key open the menu, too.
 */
export function getMenuGestureProps(openMenu: MenuOpener) {
  // Typed as `object`, because React Native's types do not contain `onContextMenu`.
  const browserOnly: object = {
    onContextMenu(event: GestureResponderEvent) {
      event.preventDefault();
      // A surrounding view with a menu must not open its menu, too.
      event.stopPropagation();
      // Browsers on Android also send this event for a long press, which `onLongPress` handles.
      const { pointerType }: NativeOrBrowserEvent = event.nativeEvent;
      if (pointerType !== 'touch') openMenuAtPress(event, openMenu);
    },
  };
  return {
    onTouchStart({ nativeEvent, currentTarget }: GestureResponderEvent) {
      if (!touchedViewByEvent.has(nativeEvent)) touchedViewByEvent.set(nativeEvent, currentTarget);
    },
    onLongPress(event: GestureResponderEvent) {
      const { type }: NativeOrBrowserEvent = event.nativeEvent;
      if (type === 'touchstart') ignoreNextClick();
      openMenuAtPress(event, openMenu);
    },
    ...browserOnly,
  };
}
