import type { FlashListRef } from '@shopify/flash-list';
import { act, renderHook } from '@testing-library/react-native';
import { atomStore, shouldScrollMomentsToTopAtom } from '@/core/state';
import type { MomentItem } from '@/model';
import { useFeedScroll } from './useFeedScroll';

const mockScreen = { isFocused: true, params: {} };
jest.mock('expo-router', () => ({
  useIsFocused: () => mockScreen.isFocused,
  useLocalSearchParams: () => mockScreen.params,
}));

const createMoments = (...ids: string[]) => ids.map((id) => ({ id }) as MomentItem);

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('scrolls once to a new post when the post appears or the user returns to the feed', () => {
  Object.assign(mockScreen, { isFocused: true, params: { momentId: 'old' } });
  const { result, rerender } = renderHook(useFeedScroll, { initialProps: createMoments('old') });
  const scrolls: unknown[] = [];
  result.current.ref.current = {
    scrollToOffset: ({ offset }) => void scrolls.push(offset),
    scrollToIndex: async ({ index }) => void scrolls.push({ index }),
  } as Partial<FlashListRef<MomentItem>> as FlashListRef<MomentItem>;
  act(() => result.current.onLoad());
  expect(scrolls).toEqual([{ index: 0 }]);

  const post = (...ids: string[]) => {
    act(() => atomStore.set(shouldScrollMomentsToTopAtom, true));
    rerender(createMoments(...ids));
  };
  const wait = () => act(() => jest.advanceTimersByTime(1000));
  // The new post appears while the feed is open.
  post('new', 'old');
  wait();
  expect(scrolls.splice(0)).toEqual([{ index: 0 }, -1]);
  expect(atomStore.get(shouldScrollMomentsToTopAtom)).toBe(false);

  // Loading older moments must not scroll the feed to the top.
  rerender(createMoments('new', 'old', 'older'));
  wait();
  expect(scrolls).toEqual([]);

  mockScreen.isFocused = false;
  post('newest', 'new', 'old');
  wait();
  expect(scrolls).toEqual([]);
  mockScreen.isFocused = true;
  rerender(createMoments('newest', 'new', 'old'));
  wait();
  expect(scrolls).toEqual([-1]);
});
