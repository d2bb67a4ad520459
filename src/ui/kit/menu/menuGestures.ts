import type { GestureResponderEvent, NativeTouchEvent } from 'react-native';
import { measureOnScreen, type ScreenFrame } from './measureOnScreen';

/** A place on the screen, and where the pressed thing is that a menu is about. */
export interface ScreenPoint {
  x: number;
  y: number;
  target?: ScreenFrame;
}

type Open = (point: ScreenPoint) => void;

/**
 * What each touch went down on, the innermost thing with a menu. On phones the event of a long press
 * comes too late to know, but still has its touch.
 */
const touched = new WeakMap<object, GestureResponderEvent['currentTarget']>();

function openAt({ nativeEvent, currentTarget }: GestureResponderEvent, open: Open): void {
  const point = { x: nativeEvent.pageX, y: nativeEvent.pageY };
  const view = currentTarget ?? touched.get(nativeEvent);
  if (view) measureOnScreen(view, (target) => open({ ...point, target }));
  else open(point);
}

/** Browsers make a click of the finger's release, which would meet the menu that came under it. */
function ignoreRelease({ type }: NativeTouchEvent & { type?: string }): void {
  if (type !== 'touchstart') return;
  const ignore = (release: TouchEvent) => release.preventDefault();
  window.addEventListener('touchend', ignore, { capture: true, once: true });
}

/**
 * Opens a menu by a long press, and in the browser also by the right mouse button and the
 * keyboard's menu key, which all say where.
 */
export function menuGestures(open: Open) {
  const browserOnly: object = {
    onContextMenu(event: GestureResponderEvent) {
      event.preventDefault();
      openAt(event, open);
    },
  };
  return {
    onTouchStart({ nativeEvent, currentTarget }: GestureResponderEvent) {
      if (!touched.has(nativeEvent)) touched.set(nativeEvent, currentTarget);
    },
    onLongPress(event: GestureResponderEvent) {
      ignoreRelease(event.nativeEvent);
      openAt(event, open);
    },
    ...browserOnly,
  };
}
