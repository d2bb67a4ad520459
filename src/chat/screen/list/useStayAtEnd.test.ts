/*
 * Feeds scroll events to the auto-scroller and then reports growth, which scrolls to the end only
 * while the list is following it. Phones and browsers decide differently whether the user has left
 * the end: phones compare offsets, browsers look at user input and elapsed time. The scroll count
 * is therefore the visible sign of the hidden following state.
 */
import { renderHook } from '@testing-library/react-native';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import type { ChatLayout } from '../layout/useChatLayout';
import { useStayAtEnd } from './useStayAtEnd';

jest.mock('@/platform/device', () => ({ isWeb: false }));
/**
 * The hook reads `isWeb` from this same object at each scroll event, so a test can switch the
 * platform.
 */
const device = jest.requireMock<{ isWeb: boolean }>('@/platform/device');

/** A scroll event: the scroll position, the height of the content, and the height of the list. */
type Scroll = [offset: number, content: number, window?: number];

const createScrollEvent = ([y, content, listHeight = 600]: Scroll) => {
  const nativeEvent = {
    contentOffset: { x: 0, y },
    contentSize: { width: 390, height: content },
    layoutMeasurement: { width: 390, height: listHeight },
  } as NativeScrollEvent;
  return { nativeEvent } as NativeSyntheticEvent<NativeScrollEvent>;
};

function open() {
  const scrollToEnd = jest.fn();
  const list = { current: { scrollToEnd } } as unknown as ChatLayout['list'];
  const { result } = renderHook(() => useStayAtEnd(list));
  // Starts exactly at the end, as 2000 - 1400 - 600 = 0. The next event is compared with this
  // offset and content height.
  result.current.onScroll(createScrollEvent([1400, 2000]));
  return { ...result.current, scrollToEnd };
}

// In the case of lower rows, the content loses 50 points and so does the offset: 1350 is not below
// 1400 - 50, so the list has not moved up. At offset 1390, the distance of 10 is within the
// tolerance of 24.
test.each<[string, Scroll[], boolean]>([
  ['new rows get their height late', [[1400, 2116]], true],
  [
    'the list is still scrolling to the end',
    [
      [1410, 2116],
      [1450, 2116],
    ],
    true,
  ],
  [
    'rows above turn out lower',
    [
      [1400, 2116],
      [1350, 2066],
    ],
    true,
  ],
  ['the reader has scrolled up', [[1300, 2000]], false],
  ['the reader has scrolled up while rows were added', [[1300, 2116]], false],
  [
    'the reader has returned to the end',
    [
      [1000, 2000],
      [1390, 2000],
    ],
    true,
  ],
  [
    'the reader has scrolled down, but not to the end',
    [
      [1000, 2000],
      [1200, 2000],
    ],
    false,
  ],
])(
  'on phones, the list follows its end unless the reader has left it: %s',
  (_, scrolls, isFollowing) => {
    const { onScroll, followGrowth, scrollToEnd } = open();
    scrolls.forEach((scroll) => onScroll(createScrollEvent(scroll)));
    followGrowth(true);
    expect(scrollToEnd).toHaveBeenCalledTimes(isFollowing ? 1 : 0);
  },
);

test('in browsers, right after a change, only user input makes the list stop following its end', () => {
  device.isWeb = true;
  const { onScroll, markUserInput, stayAtEnd, followGrowth, returnToEnd, scrollToEnd } = open();
  // A covered list reports a height of 0, and the event is ignored.
  onScroll(createScrollEvent([0, 0, 0]));
  stayAtEnd();
  onScroll(createScrollEvent([76, 2116]));
  markUserInput();
  // Growth also clears the user input marked above, so the next scroll event counts as automatic
  // although the end is 1440 points away.
  followGrowth(true);
  onScroll(createScrollEvent([76, 2116]));
  followGrowth(true);
  expect(scrollToEnd).toHaveBeenCalledTimes(3);

  markUserInput();
  onScroll(createScrollEvent([1000, 2116]));
  followGrowth(true);
  expect(scrollToEnd).toHaveBeenCalledTimes(3);
  returnToEnd();
  followGrowth(true);
  expect(scrollToEnd).toHaveBeenCalledTimes(5);

  const later = performance.now() + 3000;
  // More than 2000 milliseconds after the last change, a scroll event away from the end counts as
  // the user's even without input.
  jest.spyOn(performance, 'now').mockReturnValue(later);
  onScroll(createScrollEvent([1000, 2116]));
  followGrowth(true);
  expect(scrollToEnd).toHaveBeenCalledTimes(5);
});
