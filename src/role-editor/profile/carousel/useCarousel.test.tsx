import { act, renderHook } from '@testing-library/react-native';
import type { ScrollView } from 'react-native';
import { useCarousel } from './useCarousel';

jest.useFakeTimers();

const WIDTH = 390;

function open(images: string[]) {
  const { result, rerender } = renderHook(
    ({ shown }: { shown: string[] }) => useCarousel(shown, WIDTH),
    { initialProps: { shown: images } },
  );
  const { scrollViewProps } = result.current;
  let page = scrollViewProps.contentOffset.x / WIDTH;
  scrollViewProps.ref.current = {
    scrollTo: ({ x }: { x: number }) => (page = x / WIDTH),
  } as unknown as ScrollView;
  act(() => jest.advanceTimersByTime(50));
  const swipeTo = (next: number) =>
    act(() => {
      page = next;
      const nativeEvent = { contentOffset: { x: next * WIDTH, y: 0 } };
      result.current.scrollViewProps.onScroll?.({ nativeEvent } as never);
      jest.advanceTimersByTime(500);
    });
  return {
    swipeTo,
    show: (shown: string[]) => rerender({ shown }),
    where: () => ({ page, picture: result.current.activeIndex }),
  };
}

it('loops in both directions, and jumps from a copy to the original image', () => {
  const { swipeTo, where: getPosition } = open(['a', 'b']);
  expect(getPosition()).toEqual({ page: 1, picture: 0 });
  swipeTo(0);
  expect(getPosition()).toEqual({ page: 2, picture: 1 });
  swipeTo(3);
  expect(getPosition()).toEqual({ page: 1, picture: 0 });
});

it('starts over with other images, but not with an equal list', () => {
  const { swipeTo, where: getPosition, show } = open(['a', 'b', 'c']);
  swipeTo(3);
  show(['a', 'b', 'c']);
  expect(getPosition()).toEqual({ page: 3, picture: 2 });
  show(['a', 'c', 'b']);
  expect(getPosition()).toEqual({ page: 1, picture: 0 });
});

it('images that are loaded later begin with the first image, not with the copy before it', () => {
  const { result, rerender } = renderHook((images: string[]) => useCarousel(images, WIDTH), {
    initialProps: [],
  });
  rerender(['a', 'b']);
  // The list is not mounted until there are images. Phones ignore `scrollTo` until the pages of the
  // list are laid out, so `contentOffset` must already be the position of the first image.
  expect(result.current.scrollViewProps.contentOffset.x).toBe(WIDTH);
});
