import { act, fireEvent, render, screen } from '@testing-library/react-native';
import '@/core/i18n';
import { MonthDayPickerSheet } from '.';

jest.mock('expo-router', () => ({ useNavigation: () => ({ isFocused: () => true }) }));

const onConfirm = jest.fn();
const onClose = jest.fn();

const open = (value: Date, hasCommittedValue: boolean) =>
  render(
    <MonthDayPickerSheet
      show
      value={value}
      hasCommittedValue={hasCommittedValue}
      onClose={onClose}
      onConfirm={onConfirm}
    />,
  );

const turnWheel = (label: string, actionName: 'increment' | 'decrement') =>
  act(() => {
    fireEvent(screen.getByLabelText(label), 'accessibilityAction', { nativeEvent: { actionName } });
  });

const confirm = () => screen.getByRole('button', { name: 'Confirm' });

beforeEach(() => jest.clearAllMocks());

test('only another date than the stored birthday can be confirmed, and the day fits the month', () => {
  open(new Date(2004, 0, 31), true);
  expect(confirm()).toBeDisabled();
  turnWheel('month', 'increment');
  fireEvent.press(confirm());
  expect(onConfirm).toHaveBeenCalledWith(new Date(2004, 1, 29));
  expect(onClose).toHaveBeenCalled();

  turnWheel('day', 'increment');
  expect(screen.getByLabelText('day')).toHaveAccessibilityValue({ text: '29' });
});

test('without a stored birthday, the initial date can be confirmed', () => {
  open(new Date(2000, 5, 15), false);
  fireEvent.press(confirm());
  expect(onConfirm).toHaveBeenCalledWith(new Date(2000, 5, 15));
});
