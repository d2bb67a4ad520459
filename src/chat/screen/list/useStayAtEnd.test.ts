import { renderHook } from '@testing-library/react-native';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import type { ChatDock } from '../dock/useChatDock';
import { useStayAtEnd } from './useStayAtEnd';

jest.mock('@/platform/device', () => ({ isWeb: false }));
const device = jest.requireMock<{ isWeb: boolean }>('@/platform/device');

/** What a list tells: how far it is scrolled, and how high its content and the list itself are. */
type Told = [offset: number, content: number, window?: number];

const tell = ([y, content, window = 600]: Told) => {
  const nativeEvent = {
    contentOffset: { x: 0, y },
    contentSize: { width: 390, height: content },
    layoutMeasurement: { width: 390, height: window },
  } as NativeScrollEvent;
  return { nativeEvent } as NativeSyntheticEvent<NativeScrollEvent>;
};

function open() {
  const scrollToEnd = jest.fn();
  const list = { current: { scrollToEnd } } as unknown as ChatDock['list'];
  const { result } = renderHook(() => useStayAtEnd(list));
  result.current.onScroll(tell([1400, 2000]));
  return { ...result.current, scrollToEnd };
}

test.each<[string, Told[], boolean]>([
  ['new rows got their height late', [[1400, 2116]], true],
  [
    'it is still on its way to the end',
    [
      [1410, 2116],
      [1450, 2116],
    ],
    true,
  ],
  [
    'rows above turned out lower',
    [
      [1400, 2116],
      [1350, 2066],
    ],
    true,
  ],
  ['its reader has moved up', [[1300, 2000]], false],
  ['its reader moved up while rows came', [[1300, 2116]], false],
  [
    'its reader has come back',
    [
      [1000, 2000],
      [1390, 2000],
    ],
    true,
  ],
  [
    'its reader has come down a little',
    [
      [1000, 2000],
      [1200, 2000],
    ],
    false,
  ],
])('on phones a list follows its end unless its reader has left it: %s', (_, told, follows) => {
  const { onScroll, followGrowth, scrollToEnd } = open();
  told.forEach((place) => onScroll(tell(place)));
  followGrowth(true);
  expect(scrollToEnd).toHaveBeenCalledTimes(follows ? 1 : 0);
});

test('in browsers, where the list moves by itself after a change, only a hand leaves the end then', () => {
  device.isWeb = true;
  const { onScroll, noteHand, stayAtEnd, followGrowth, returnToEnd, scrollToEnd } = open();
  onScroll(tell([0, 0, 0]));
  stayAtEnd();
  onScroll(tell([76, 2116]));
  noteHand();
  followGrowth(true);
  onScroll(tell([76, 2116]));
  followGrowth(true);
  expect(scrollToEnd).toHaveBeenCalledTimes(3);

  noteHand();
  onScroll(tell([1000, 2116]));
  followGrowth(true);
  expect(scrollToEnd).toHaveBeenCalledTimes(3);
  returnToEnd();
  followGrowth(true);
  expect(scrollToEnd).toHaveBeenCalledTimes(5);

  const later = performance.now() + 3000;
  jest.spyOn(performance, 'now').mockReturnValue(later);
  onScroll(tell([1000, 2116]));
  followGrowth(true);
  expect(scrollToEnd).toHaveBeenCalledTimes(5);
});
