import { getCardSizes } from './cardSizes';
import { detailProgress, dragRange, isSwipeUp, restOf } from './gestures';

const stops = { bar: 78, collapsed: 400, expanded: 680, canExpand: true };

/** A drag from one height, let go at another. */
const drag = (from: number, to: number, velocity = 0, places = stops) =>
  restOf(to, velocity, dragRange(from, places), places);

it.each([
  ['a slow drag goes to the nearest stop', 400, 600, 0, 'expanded'],
  ['its speed carries it on', 400, 520, -300, 'expanded'],
  ['a flick wins over the nearest stop', 400, 405, -501, 'expanded'],
  ['a flick down leaves the pictures alone', 400, 395, 501, 'bar'],
  ['one drag moves one step down', 680, 400, 3000, 'collapsed'],
  ['one drag moves one step up', 78, 400, -3000, 'collapsed'],
  ['a bar that is barely lifted falls back', 78, 100, 0, 'bar'],
])('%s', (_, from, to, velocity, rest) => expect(drag(from, to, velocity)).toBe(rest));

it('a card with nothing more to show stays collapsed', () => {
  const short = { ...stops, expanded: 400, canExpand: false };
  expect(dragRange(400, short)).toEqual({ floor: 78, ceil: 400 });
  expect(drag(400, 400, -900, short)).toBe('collapsed');
});

it('a way up counts, however fast the finger comes back', () => {
  expect(isSwipeUp(-49, 600)).toBe(true);
  expect(isSwipeUp(-48, -500)).toBe(false);
  expect([60, 239, 500].map((height) => detailProgress(height, 400, 78))).toEqual([0, 0.5, 1]);
});

it.each([
  ['worth expanding', { full: 420, collapsed: 400 }, 844, [true, 400, 420]],
  ['not worth it', { full: 419, collapsed: 400 }, 844, [false, 400, 400]],
  ['more than the screen holds', { full: 900, collapsed: 400 }, 700, [true, 400, 550]],
  [
    'on a very low screen, on which all of it scrolls',
    { full: 900, collapsed: 400 },
    300,
    [false, 240, 240],
  ],
])('content %s', (_, heights, windowHeight, sizes) => {
  const screen = { windowHeight, topInset: 47, bottomInset: 20 };
  const { canExpand, collapsed, expanded } = getCardSizes({ heights, hasBody: true, ...screen });
  expect([canExpand, collapsed, expanded]).toEqual(sizes);
});
