/*
 * Renders the overlay menu with fake timers and drives it through opening, a press on an entry and
 * closing. The panel must grow with its entries only up to a full row, and a press must reach the
 * entry's own handler without closing the menu.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { MessageMenuOverlay, type OverlayMenuItem } from './MessageMenuOverlay';

const PANEL = 'message-menu-overlay';
const onPress = jest.fn();
const onClose = jest.fn();
const items = (count: number) =>
  Array.from({ length: count }, (_, index): OverlayMenuItem => {
    const label = `Entry ${index}`;
    return { key: label, icon: 'copy', label, onPress };
  });
const createOverlay = (visible: boolean, count = 7) => (
  <MessageMenuOverlay
    visible={visible}
    layout={{ x: 30, y: 40 }}
    menuItems={items(count)}
    onClose={onClose}
  />
);

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('the overlay is as wide as its entries, and unmounts after the closing animation', () => {
  const { rerender } = render(createOverlay(true, 3));
  const getPanelStyle = () => StyleSheet.flatten(screen.getByTestId(PANEL).props.style);
  // Three entries give 3 * 48 + 2 * 10 = 164. Seven wrap after the fifth, so the width stops at 5
  // * 48 + 20 = 260.
  expect(getPanelStyle()).toMatchObject({ left: 30, top: 40, width: 164 });
  rerender(createOverlay(true));
  expect(getPanelStyle()).toMatchObject({ width: 260 });
  fireEvent.press(screen.getByRole('menuitem', { name: 'Entry 6' }));
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(onClose).not.toHaveBeenCalled();

  rerender(createOverlay(false));
  // The entry is still mounted, but `pointerEvents` is now `none`, so the press is dropped and the
  // count stays at one.
  fireEvent.press(screen.getByRole('menuitem', { name: 'Entry 6' }));
  expect(onPress).toHaveBeenCalledTimes(1);
  // The unmount timer runs for 150 ms: the panel is still there after 100 ms and gone after 200
  // ms.
  act(() => void jest.advanceTimersByTime(100));
  expect(screen.queryByTestId(PANEL)).not.toBeNull();
  act(() => void jest.advanceTimersByTime(100));
  expect(screen.queryByTestId(PANEL)).toBeNull();
});
