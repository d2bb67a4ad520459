import { act, renderHook } from '@testing-library/react-native';
import { usePaginate } from './usePaginate';

const numbers = (count: number) => Array.from({ length: count }, (_, index) => index);

test('shows a list page by page from its end, and keeps the pages when the list changes', async () => {
  const { result, rerender } = renderHook(
    ({ data }: { data: number[] }) => usePaginate({ data }, 50),
    {
      initialProps: { data: numbers(120) },
    },
  );
  const getState = () => [result.current.data.length, result.current.hasMore];
  const loadMore = () =>
    act(async () => {
      // Call this function twice, because lists often call `onEndReached` twice in a row. This must
      // add only one page.
      result.current.loadMore();
      result.current.loadMore();
      await new Promise((resolve) => setTimeout(resolve, 5));
    });

  expect(result.current.data).toEqual(numbers(120).slice(-50));
  await loadMore();
  expect(getState()).toEqual([100, true]);
  await loadMore();
  expect(getState()).toEqual([120, false]);
  await loadMore();
  expect(getState()).toEqual([120, false]);

  // The list changes when the user likes a moment (same length) or posts a moment (longer). The
  // pages that were already added must stay.
  rerender({ data: numbers(120) });
  expect(getState()).toEqual([120, false]);
  rerender({ data: numbers(151) });
  expect(getState()).toEqual([150, true]);
  rerender({ data: [] });
  expect(getState()).toEqual([0, false]);
});
