import { renderHook } from '@testing-library/react-native';
import type { GestureResponderEvent } from 'react-native';
import { useMenuGestures } from './useMenuGestures';

const openMenu = jest.fn();
const gestures = renderHook(() => useMenuGestures(openMenu)).result.current as ReturnType<
  typeof import('./useMenuGestures.web').useMenuGestures
>;
const createEvent = (nativeEvent: object) =>
  ({
    nativeEvent,
    currentTarget: null,
    preventDefault: () => undefined,
    stopPropagation: () => undefined,
  }) as unknown as GestureResponderEvent;

/** Simulates the end of a touch. Returns whether the browser then sends a click. */
const sendTouchEvent = (type: 'touchend' | 'touchcancel') =>
  window.dispatchEvent(new Event(type, { cancelable: true }));

beforeEach(() => openMenu.mockClear());

test('the end of a long press is not a click, but the next press is, also after an interruption', () => {
  gestures.onLongPress(createEvent({ type: 'touchstart' }));
  expect(sendTouchEvent('touchend')).toBe(false);
  expect(sendTouchEvent('touchend')).toBe(true);

  gestures.onLongPress(createEvent({ type: 'touchstart' }));
  sendTouchEvent('touchcancel');
  expect(sendTouchEvent('touchend')).toBe(true);
});

test('a long press opens the menu once, although some browsers also report a right click', () => {
  gestures.onLongPress(createEvent({ type: 'touchstart' }));
  gestures.onContextMenu(createEvent({ pointerType: 'touch' }));
  expect(openMenu).toHaveBeenCalledTimes(1);

  gestures.onContextMenu(createEvent({ pointerType: 'mouse' }));
  expect(openMenu).toHaveBeenCalledTimes(2);
});
