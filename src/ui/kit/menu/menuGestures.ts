import type { GestureResponderEvent, NativeTouchEvent } from 'react-native';

/** A place on the screen, and where the pressed thing is that a menu is about. */
export interface ScreenPoint {
  x: number;
  y: number;
  target?: { x: number; y: number; width: number; height: number };
}

type Open = (point: ScreenPoint) => void;

/** What the finger went down on: on phones the event of a long press no longer knows. */
let held: GestureResponderEvent['currentTarget'] | null = null;

function openAt({ nativeEvent, currentTarget }: GestureResponderEvent, open: Open): void {
  const point = { x: nativeEvent.pageX, y: nativeEvent.pageY };
  (currentTarget ?? held)?.measureInWindow((x, y, width, height) =>
    open({ ...point, target: { x, y, width, height } }),
  );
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
    onPressIn(event: GestureResponderEvent) {
      held = event.currentTarget;
    },
    onLongPress(event: GestureResponderEvent) {
      ignoreRelease(event.nativeEvent);
      openAt(event, open);
    },
    ...browserOnly,
  };
}
