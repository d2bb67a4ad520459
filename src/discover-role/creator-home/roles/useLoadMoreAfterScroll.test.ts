import { renderHook } from '@testing-library/react-native';
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { useLoadMoreAfterScroll } from './useLoadMoreAfterScroll';

const VISIBLE_HEIGHT = 500;
const onLoadMore = jest.fn();
const onScroll = jest.fn();

/** Creates the scroll event of a list. */
const scrollTo = (y: number, contentHeight: number) =>
  ({
    nativeEvent: {
      contentOffset: { x: 0, y },
      contentSize: { width: 300, height: contentHeight },
      layoutMeasurement: { width: 300, height: VISIBLE_HEIGHT },
    },
  }) as NativeSyntheticEvent<NativeScrollEvent>;

function renderList(contentHeight: number) {
  const { result } = renderHook(() =>
    useLoadMoreAfterScroll({ canLoad: true, onLoadMore, onScroll }),
  );
  const layout = { nativeEvent: { layout: { height: VISIBLE_HEIGHT } } } as LayoutChangeEvent;
  result.current.onLayout(layout);
  result.current.onContentSizeChange(300, contentHeight);
  return result.current;
}

beforeEach(() => jest.clearAllMocks());

test('a short list loads more rows when the user tries to scroll, but not before', () => {
  const list = renderList(400);
  expect(onLoadMore).not.toHaveBeenCalled();
  list.onScrollBeginDrag();
  expect(onLoadMore).toHaveBeenCalledTimes(1);
});

test('scrolling loads more rows only near the current end of the list', () => {
  const list = renderList(2000);
  list.onScroll(scrollTo(1300, 2000));
  expect(onLoadMore).not.toHaveBeenCalled();
  list.onScroll(scrollTo(1400, 2000));
  expect(onLoadMore).toHaveBeenCalledTimes(1);
  list.onContentSizeChange(300, 4000);
  list.onScrollBeginDrag();
  expect(onLoadMore).toHaveBeenCalledTimes(1);
});

test('a list that becomes shorter loads more rows only after the user has scrolled again', () => {
  const list = renderList(4000);
  list.onScroll(scrollTo(3000, 4000));
  list.onScroll(scrollTo(1500, 2000));
  expect(onLoadMore).not.toHaveBeenCalled();
  list.onScrollBeginDrag();
  expect(onLoadMore).toHaveBeenCalledTimes(1);
});
