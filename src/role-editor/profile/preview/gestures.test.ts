import { getCardSnapHeights } from './cardSizes';
import { detailProgress, findSnapPoint, getDragRange, isSwipeUp } from './gestures';

const snapHeights = { bar: 78, collapsed: 400, expanded: 680, canExpand: true };

/** Drags the card from one height to another, releases it, and returns where the card stops. */
const dragAndRelease = (from: number, to: number, velocity = 0, cardSnapHeights = snapHeights) =>
  findSnapPoint(to, velocity, getDragRange(from, cardSnapHeights), cardSnapHeights);

it.each([
  ['a slow drag goes to the nearest snap point', 400, 600, 0, 'expanded'],
  ['a faster drag goes to the snap point ahead', 400, 520, -300, 'expanded'],
  [
    'a swipe goes to the next snap point although another one is nearer',
    400,
    405,
    -501,
    'expanded',
  ],
  ['a swipe down collapses the card to the bar', 400, 395, 501, 'bar'],
  ['a drag down passes no snap point', 680, 400, 3000, 'collapsed'],
  ['a drag up passes no snap point', 78, 400, -3000, 'collapsed'],
  ['after a very short drag, the bar returns', 78, 100, 0, 'bar'],
])('%s', (_, from, to, velocity, rest) => expect(dragAndRelease(from, to, velocity)).toBe(rest));

it('a card without more text does not expand', () => {
  const snapHeightsOfShortCard = { ...snapHeights, expanded: 400, canExpand: false };
  expect(getDragRange(400, snapHeightsOfShortCard)).toEqual({ minHeight: 78, maxHeight: 400 });
  expect(dragAndRelease(400, 400, -900, snapHeightsOfShortCard)).toBe('collapsed');
});

it('a long way up is a swipe up, whatever the speed at its end', () => {
  expect(isSwipeUp(-49, 600)).toBe(true);
  expect(isSwipeUp(-48, -500)).toBe(false);
  expect([60, 239, 500].map((height) => detailProgress(height, 400, 78))).toEqual([0, 0.5, 1]);
});

it.each([
  ['is long enough to be expanded', { full: 420, collapsed: 400 }, 844, [true, 400, 420]],
  ['is too short to be expanded', { full: 419, collapsed: 400 }, 844, [false, 400, 400]],
  ['is taller than the screen', { full: 900, collapsed: 400 }, 700, [true, 400, 550]],
  ['does not fit even when shortened', { full: 900, collapsed: 400 }, 300, [false, 240, 240]],
])('card heights for content that %s', (_, heights, windowHeight, sizes) => {
  const screen = { windowHeight, topInset: 47, bottomInset: 20 };
  const { canExpand, collapsed, expanded } = getCardSnapHeights({
    heights,
    hasBody: true,
    ...screen,
  });
  expect([canExpand, collapsed, expanded]).toEqual(sizes);
});
