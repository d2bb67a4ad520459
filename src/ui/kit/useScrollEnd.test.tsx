import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { ScrollView } from 'react-native';
import { useScrollEnd } from './useScrollEnd';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('the position is reported once, after the finger has lifted and scrolling has stopped', () => {
  const onScrollEnd = jest.fn();
  const Pager = () => <ScrollView testID="pager" {...useScrollEnd(onScrollEnd)} />;
  render(<Pager />);
  const pager = screen.getByTestId('pager');
  const scrollTo = (x: number) =>
    fireEvent.scroll(pager, { nativeEvent: { contentOffset: { x, y: 0 } } });
  const wait = (time: number) => act(() => jest.advanceTimersByTime(time));

  fireEvent(pager, 'scrollBeginDrag');
  scrollTo(150);
  wait(5000);
  fireEvent(pager, 'scrollEndDrag');
  wait(50);
  scrollTo(300);
  wait(50);
  scrollTo(390);
  wait(50);
  expect(onScrollEnd).not.toHaveBeenCalled();
  wait(5000);
  expect(onScrollEnd.mock.calls).toEqual([[{ x: 390, y: 0 }]]);
});
