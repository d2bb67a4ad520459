/*
 * Runs the carousel's state and its looping pager together without rendering a list, so that
 * swipes, steps and new image lists can be checked by page and image index. `open` connects the
 * two hooks and replaces the scroll view with an object that records the page. Pages include the
 * copies at both ends, so with two or more images, image 0 is on page 1.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { ScrollView } from 'react-native';
import { useCarousel } from './useCarousel';
import { useLoopingPager } from './useLoopingPager';

jest.useFakeTimers();

const WIDTH = 390;

function open(images: string[]) {
  const { result, rerender } = renderHook(
    (shown: string[]) => {
      const carousel = useCarousel(shown, WIDTH);
      const pager = useLoopingPager({
        images: shown,
        width: WIDTH,
        index: carousel.activeIndex,
        restartCount: carousel.restartCount,
        onShow: carousel.setActiveIndex,
      });
      return { carousel, pager };
    },
    { initialProps: images },
  );
  const { scrollViewProps } = result.current.pager;
  let page = scrollViewProps.contentOffset.x / WIDTH;
  const scrollTo = jest.fn(({ x }: { x: number }) => (page = x / WIDTH));
  // No `ScrollView` is rendered, so the ref is still null when the hook first tries to scroll. The
  // starting page therefore comes from `contentOffset`.
  scrollViewProps.ref.current = { scrollTo } as unknown as ScrollView;
  /** Simulates the scroll event of a swipe. Does not wait until scrolling has ended. */
  const beginSwipeTo = (next: number) =>
    act(() => {
      page = next;
      const nativeEvent = { contentOffset: { x: next * WIDTH, y: 0 } };
      result.current.pager.scrollViewProps.onScroll?.({ nativeEvent } as never);
    });
  const swipeTo = (next: number) => {
    beginSwipeTo(next);
    // Lets the fake timers run, so that the pager handles the end of the scroll, replaces a copy
    // and stores the image.
    act(() => jest.advanceTimersByTime(500));
  };
  return {
    result,
    scrollTo,
    beginSwipeTo,
    swipeTo,
    show: rerender,
    getPosition: () => ({ page, image: result.current.carousel.activeIndex }),
  };
}

it('loops in both directions, and jumps from a copy to the original image', () => {
  const { result, swipeTo, getPosition } = open(['a', 'b']);
  expect(getPosition()).toEqual({ page: 1, image: 0 });
  // Page 0 is the copy of 'b': (0 - 1 + 2) % 2 gives image 1, whose original is on page 2.
  swipeTo(0);
  expect(getPosition()).toEqual({ page: 2, image: 1 });
  swipeTo(3);
  expect(getPosition()).toEqual({ page: 1, image: 0 });
  act(() => result.current.pager.step(-1));
  expect(getPosition()).toEqual({ page: 0, image: 1 });
  // The previous step stopped on the copy at page 0. This step first jumps to page 2, then moves
  // to page 1.
  act(() => result.current.pager.step(-1));
  expect(getPosition()).toEqual({ page: 1, image: 0 });
});

it('starts over with other images, but not with an equal list', () => {
  const { swipeTo, getPosition, show } = open(['a', 'b', 'c']);
  swipeTo(3);
  show(['a', 'b', 'c']);
  expect(getPosition()).toEqual({ page: 3, image: 2 });
  show(['a', 'c', 'b']);
  expect(getPosition()).toEqual({ page: 1, image: 0 });
});

it('returns to the first image without an animation, even during a swipe', () => {
  const { result, beginSwipeTo, getPosition, scrollTo } = open(['a', 'b', 'c']);
  beginSwipeTo(2);
  // The swipe has not ended, so the stored index is still 0. Only the higher `restartCount` makes
  // the pager jump.
  act(() => result.current.carousel.showFirst());
  expect(getPosition()).toEqual({ page: 1, image: 0 });
  expect(scrollTo).toHaveBeenLastCalledWith({ x: WIDTH, animated: false });
});

it('a new index scrolls to the image, and a new list of images jumps there', () => {
  const scrollTo = jest.fn();
  const { result, rerender } = renderHook(
    (position: { images: string[]; index: number }) =>
      useLoopingPager({ ...position, width: WIDTH, onShow: jest.fn() }),
    { initialProps: { images: ['a', 'b', 'c'], index: 1 } },
  );
  // Phones ignore `scrollTo` until the pages are laid out, so the start position must be right.
  expect(result.current.scrollViewProps.contentOffset.x).toBe(2 * WIDTH);
  result.current.scrollViewProps.ref.current = { scrollTo } as unknown as ScrollView;
  rerender({ images: ['a', 'b', 'c'], index: 2 });
  rerender({ images: ['a', 'b'], index: 1 });
  expect(scrollTo.mock.calls).toEqual([
    [{ x: 3 * WIDTH, animated: true }],
    [{ x: 2 * WIDTH, animated: false }],
  ]);
  // Phones ignore `scrollTo` until the new pages are laid out, so the hook then calls it again.
  result.current.scrollViewProps.onContentSizeChange?.(0, 0);
  expect(scrollTo).toHaveBeenLastCalledWith({ x: 2 * WIDTH, animated: false });
});

it('ignores a scroll event that arrives after the list has unmounted', () => {
  const { result, beginSwipeTo, getPosition } = open(['a', 'b', 'c']);
  // Without the pager's check for a null ref, offset 0 would select image (0 - 1 + 3) % 3 = 2.
  result.current.pager.scrollViewProps.ref.current = null;
  beginSwipeTo(0);
  act(() => jest.advanceTimersByTime(500));
  expect(getPosition().image).toBe(0);
});
