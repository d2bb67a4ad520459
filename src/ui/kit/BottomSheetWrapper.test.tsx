import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { BackHandler, Text } from 'react-native';
import { BottomSheetWrapper, type BottomSheetWrapperProps } from './BottomSheetWrapper';

const mockNavigation = { isFocused: jest.fn() };
jest.mock('expo-router', () => ({ useNavigation: () => mockNavigation }));

const onClose = jest.fn();
const renderSheet = (props: Partial<BottomSheetWrapperProps>) => (
  <BottomSheetWrapper show onClose={onClose} {...props}>
    <Text>content</Text>
  </BottomSheetWrapper>
);

/** Simulates a press on Android's back button. Like Android, calls the newest listener. */
function pressBack(): boolean {
  const listeners = jest.mocked(BackHandler.addEventListener).mock.calls;
  let isHandled: boolean | null | undefined = false;
  act(() => {
    isHandled = listeners.at(-1)?.[1]({ type: 'hardwareBackPress', timeStamp: 0 });
  });
  return Boolean(isHandled);
}

const clock = jest.spyOn(performance, 'now');

/** Presses the backdrop. `time` is in milliseconds after the sheet has opened. */
function pressBackdrop(time: number): void {
  clock.mockReturnValue(time);
  fireEvent.press(screen.getByRole('button', { name: '关闭' }));
}

beforeEach(() => {
  clock.mockReturnValue(0);
  onClose.mockClear();
  mockNavigation.isFocused.mockReturnValue(true);
  jest.spyOn(BackHandler, 'addEventListener').mockReturnValue({ remove: jest.fn() });
});

test('the sheet renders only while `show` is true, and passes view props to its content', () => {
  const { rerender } = render(renderSheet({ show: false }));
  expect(screen.queryByText('content')).toBeNull();
  rerender(renderSheet({ show: true, testID: 'sheet' }));
  expect(screen.getByTestId('sheet')).toHaveTextContent('content');
});

test('the backdrop and the back button close the sheet, but the double press that opened it does not', () => {
  render(renderSheet({}));
  pressBackdrop(200);
  expect(onClose).not.toHaveBeenCalled();
  pressBackdrop(1000);
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(pressBack()).toBe(true);
  expect(onClose).toHaveBeenCalledTimes(2);
});

test('a sheet that cannot be closed ignores the backdrop and the back button, and the screen stays', () => {
  render(renderSheet({ enablePanDownToClose: false }));
  pressBackdrop(1000);
  expect(pressBack()).toBe(true);
  expect(onClose).not.toHaveBeenCalled();
});

test('a covered sheet does not handle the back button', () => {
  render(renderSheet({}));
  mockNavigation.isFocused.mockReturnValue(false);
  expect(pressBack()).toBe(false);
  expect(onClose).not.toHaveBeenCalled();
});
