import { renderHook } from '@testing-library/react-native';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { useLoadMoreAfterScroll } from './useLoadMoreAfterScroll';

const onLoadMore = jest.fn();
const onScroll = jest.fn();

/** Creates the scroll event of a list with a visible height of 500 points. */
const scrollTo = (y: number, contentHeight: number) =>
  ({
    nativeEvent: {
      contentOffset: { x: 0, y },
      contentSize: { width: 300, height: contentHeight },
      layoutMeasurement: { width: 300, height: 500 },
    },
  }) as NativeSyntheticEvent<NativeScrollEvent>;

const renderList = () =>
  renderHook((changes: { listId?: string; rowCount?: number }) =>
    useLoadMoreAfterScroll({
      ...{ listId: 'noa', rowCount: 10, canLoad: true, onLoadMore, onScroll },
      ...changes,
    }),
  );

beforeEach(() => jest.clearAllMocks());

test('new rows that move the list do not count as scrolling by the user', () => {
  const { result } = renderList();
  result.current.onScroll(scrollTo(0, 600));
  result.current.onScroll(scrollTo(450, 1000));
  expect(onLoadMore).not.toHaveBeenCalled();
  result.current.onScroll(scrollTo(460, 1000));
  expect(onLoadMore).toHaveBeenCalledTimes(1);
});

test.each([
  ['another list', { listId: 'kit' }],
  ['a list that was loaded again', { rowCount: 5 }],
])('%s loads more rows only after the user has scrolled again', (_, changes) => {
  const { result, rerender } = renderList();
  result.current.onScrollBeginDrag();
  rerender(changes);
  result.current.onEndReached();
  expect(onLoadMore).not.toHaveBeenCalled();
  result.current.onScrollBeginDrag();
  expect(onLoadMore).toHaveBeenCalledTimes(1);
});
