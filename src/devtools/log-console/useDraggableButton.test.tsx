/*
 * Plays the sequence of touch events that React Native sends for a long press, a drag and a
 * release, and checks the button's place after each step. The layout event comes first, because
 * the limits at the window's edge depend on the button's size.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { GestureResponderEvent, LayoutChangeEvent } from 'react-native';
import { useDraggableButton } from './useDraggableButton';

const touch = (pageX: number, pageY: number) =>
  ({ nativeEvent: { pageX, pageY } }) as GestureResponderEvent;

test('a long press lets the finger move the button, and the next press counts again', () => {
  const onPress = jest.fn();
  const { result } = renderHook(() => useDraggableButton(onPress));
  const layout = { width: 60, height: 40 };
  act(() => result.current.frame.onLayout({ nativeEvent: { layout } } as LayoutChangeEvent));
  const { left, top } = result.current.frame.style;
  expect(result.current.frame.onMoveShouldSetResponder()).toBe(false);

  act(() => result.current.button.onLongPress());
  expect(result.current.frame.onMoveShouldSetResponder()).toBe(true);
  act(() => result.current.frame.onResponderGrant(touch(left + 10, top + 10)));
  // The frame has the touch by now, so the drag goes on although this clears the permission to
  // start one.
  act(() => result.current.button.onPressOut());
  act(() => result.current.frame.onResponderMove(touch(110, 210)));
  expect(result.current.frame.style).toMatchObject({ left: 100, top: 200 });
  // The finger holds the button 10 from its corner, so x would be -60, which is clamped to 0.
  act(() => result.current.frame.onResponderRelease(touch(-50, 210)));
  expect(result.current.frame.style).toMatchObject({ left: 0, top: 200 });

  act(() => result.current.button.onPress());
  expect(onPress).toHaveBeenCalledTimes(1);
});
