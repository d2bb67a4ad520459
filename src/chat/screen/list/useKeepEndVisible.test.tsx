import { renderHook } from '@testing-library/react-native';
import { useKeepEndVisible } from './useKeepEndVisible';
import { useStayAtEnd } from './useStayAtEnd';

test.each([
  ['stays at its end if the chat fits the screen', 500, true],
  ['stays in place if the end is out of view', 2000, false],
])('after showing an old message, the list %s when the composer grows', (_, height, isScrolled) => {
  const scrollToEnd = jest.fn();
  const list = {
    current: {
      scrollToEnd,
      getAbsoluteLastScrollOffset: () => 0,
      getFirstItemOffset: () => 0,
      getChildContainerDimensions: () => ({ width: 390, height }),
      getWindowSize: () => ({ width: 390, height: 600 }),
    } as never,
  };
  const { rerender } = renderHook(
    (state: { isPaused: boolean; bottomSpace: number }) => {
      useKeepEndVisible({ layout: { list, ...useStayAtEnd(list) }, ...state });
    },
    { initialProps: { isPaused: true, bottomSpace: 50 } },
  );
  rerender({ isPaused: true, bottomSpace: 90 });
  expect(scrollToEnd).not.toHaveBeenCalled();

  rerender({ isPaused: false, bottomSpace: 90 });
  scrollToEnd.mockClear();
  rerender({ isPaused: false, bottomSpace: 50 });
  expect(scrollToEnd).toHaveBeenCalledTimes(isScrolled ? 1 : 0);
});
