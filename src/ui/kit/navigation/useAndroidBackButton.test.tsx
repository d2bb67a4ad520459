import { act, render } from '@testing-library/react-native';
import { BackHandler, Text } from 'react-native';
import { BottomSheetWrapper } from '../BottomSheetWrapper';
import { useAndroidBackButton } from './useAndroidBackButton';

const mockNavigation = { isFocused: jest.fn(() => true) };
jest.mock('expo-router', () => ({ useNavigation: () => mockNavigation }));

type BackListener = Parameters<typeof BackHandler.addEventListener>[1];
const listeners = new Set<BackListener>();
jest.spyOn(BackHandler, 'addEventListener').mockImplementation((_, listener) => {
  listeners.add(listener);
  return { remove: () => void listeners.delete(listener) };
});

/**
 * Simulates a press on Android's back button. Like Android, begins with the newest listener, and
 * calls an older listener only if all newer ones return false.
 */
const pressBack = () =>
  act(
    () =>
      void [...listeners].reverse().some((listener) => listener({} as Parameters<BackListener>[0])),
  );

const leave = jest.fn();
const closeSheet = jest.fn();

beforeEach(() => leave.mockClear());

/** A form with one back button handler while it is being saved, and another handler afterwards. */
function Form({ isSaving, isReviewed }: { isSaving: boolean; isReviewed: boolean }) {
  useAndroidBackButton(isSaving ? () => leave('saving') : () => leave('saved'));
  return (
    <BottomSheetWrapper show={isReviewed} onClose={closeSheet}>
      <Text>review</Text>
    </BottomSheetWrapper>
  );
}

test('the back button closes a sheet above a form, even if the form has rendered since', () => {
  const { rerender } = render(<Form isSaving isReviewed={false} />);
  pressBack();
  expect(leave).toHaveBeenLastCalledWith('saving');

  rerender(<Form isSaving isReviewed />);
  rerender(<Form isSaving={false} isReviewed />);
  pressBack();
  expect(closeSheet).toHaveBeenCalledTimes(1);
  expect(leave).toHaveBeenCalledTimes(1);

  rerender(<Form isSaving={false} isReviewed={false} />);
  pressBack();
  expect(leave).toHaveBeenLastCalledWith('saved');
});

test('a covered form does not handle the back button', () => {
  mockNavigation.isFocused.mockReturnValue(false);
  render(<Form isSaving isReviewed={false} />);
  pressBack();
  expect(leave).not.toHaveBeenCalled();
});
