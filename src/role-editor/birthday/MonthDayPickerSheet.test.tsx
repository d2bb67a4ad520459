/*
 * Renders the birthday sheet and drives it through its two wheels, by accessibility actions and by
 * raw scroll events, then checks which date reaches `onConfirm`. The mocks are shared by the whole
 * module, so their calls are cleared before each test. `onClose` is a mock too, so the sheet stays
 * open after a confirmation.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { ScrollView } from 'react-native';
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

// 2004 is a leap year, so 31 January becomes 29 February. A further step on the day wheel then
// finds no next item and leaves 29.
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

/**
 * Items are 40 points high and index 0 is centred at offset 0, so day 31, at index 30, needs
 * offset 1200.
 */
const scrollWheel = (wheel: 'month' | 'day', itemIndex: number) =>
  fireEvent.scroll(screen.UNSAFE_getAllByType(ScrollView)[wheel === 'month' ? 0 : 1]!, {
    nativeEvent: { contentOffset: { x: 0, y: itemIndex * 40 } },
  });

// The months are wheel indexes, so 1 is February. The second row scrolls over February to March
// and must get 31 back, not 29.
test.each([
  ['February has fewer days', [1], 31, new Date(2000, 1, 29)],
  ['a wheel that has only passed February keeps the day', [1, 2], 31, new Date(2000, 2, 31)],
  ['the day of a longer month stays', [2, 1], 10, new Date(2000, 1, 10)],
])(
  'the centred date can be confirmed while the wheels still turn: %s',
  (_, months, day, expected) => {
    open(new Date(2000, 0, 30), true);
    scrollWheel('day', day - 1);
    for (const month of months) scrollWheel('month', month);
    fireEvent.press(confirm());
    expect(onConfirm).toHaveBeenCalledWith(expected);
  },
);

// Offset 0 would select day 1 if the old handler still worked.
test('a scroll event that arrives after the day wheel was replaced is ignored', () => {
  open(new Date(2000, 0, 20), true);
  const oldDayWheel = screen.UNSAFE_getAllByType(ScrollView)[1]!.props;
  scrollWheel('month', 1);
  act(() => oldDayWheel.onScroll({ nativeEvent: { contentOffset: { x: 0, y: 0 } } }));
  fireEvent.press(confirm());
  expect(onConfirm).toHaveBeenCalledWith(new Date(2000, 1, 20));
});

test('without a stored birthday, the initial date can be confirmed', () => {
  open(new Date(2000, 5, 15), false);
  fireEvent.press(confirm());
  expect(onConfirm).toHaveBeenCalledWith(new Date(2000, 5, 15));
});
