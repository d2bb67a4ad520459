/*
 * Checks which animations start, and when covered or removed frames stay in view. Each test calls
 * the exported functions the way the navigator would during one change of the document, then
 * waits, because the animations start in a later microtask. A fake `animate` records what was
 * started and leaves every animation running until the test resolves it, so the states during and
 * after an animation can be checked separately.
 */
import { animatePageClosing, animatePageOpening, keepCoveredPageVisible } from './pageAnimations';

/** Each animation that has started: the element's id and the last keyframe. */
let animations: [string, Keyframe | undefined][];
/**
 * Resolvers for the `finished` promises, in the same order as `animations`.
 */
let finishAnimations: (() => void)[];

// `matches: false` means that reduced motion is not requested. Otherwise no page would be
// animated.
Object.assign(globalThis, { matchMedia: () => ({ matches: false }) });
Object.assign(HTMLElement.prototype, {
  getClientRects: () => [{}],
  animate(this: HTMLElement, keyframes: Keyframe[]) {
    animations.push([this.id, keyframes.at(-1)]);
    return { finished: new Promise<void>((resolve) => finishAnimations.push(resolve)) };
  },
});

/** Creates a page in its frame, as the navigator does. */
const createPage = (name: string) =>
  `<div id="${name} frame"><div><div id="${name}" data-page=""></div></div></div>`;
const find = (id: string) => document.getElementById(id)!;
/**
 * A timeout runs only after all queued microtasks, including the chained ones that start
 * animations or clean up.
 */
const waitForMicrotasks = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  animations = [];
  finishAnimations = [];
  // The `div` inside `main` is needed, since `findStackPage` takes the grandchildren of
  // `data-page-stack` as wrappers.
  document.body.innerHTML = `<main data-page-stack><div>${createPage('list')}${createPage('chat')}</div></main>`;
});

test('a page slides over the page below, which stays visible until then', async () => {
  keepCoveredPageVisible(find('list'));
  expect(find('list frame').dataset).toHaveProperty('staysVisible');
  animatePageOpening(find('chat'), 'sideways');
  await waitForMicrotasks();
  expect(animations).toEqual([
    ['chat frame', { transform: 'none' }],
    ['list', { transform: 'translateX(-24%)' }],
  ]);
  expect(find('list frame').dataset).toHaveProperty('staysVisible');

  finishAnimations.forEach((finish) => finish());
  await waitForMicrotasks();
  expect(find('list frame').dataset).not.toHaveProperty('staysVisible');
});

test('a page stays visible if it is covered again while the last animation still runs', async () => {
  keepCoveredPageVisible(find('list'));
  animatePageOpening(find('chat'), 'sideways');
  await waitForMicrotasks();
  // `splice(0)` also empties the list, so it then collects only the second transition's resolvers.
  const finishFirstTransition = finishAnimations.splice(0);
  // The user has gone back, and opens the chat again.
  keepCoveredPageVisible(find('list'));
  animatePageOpening(find('chat'), 'sideways');
  await waitForMicrotasks();

  // The second transition leaves two requests for visibility, one per running slide. Ending the
  // first slide lowers the count from 2 to 1, so the attribute stays.
  finishFirstTransition.forEach((finish) => finish());
  await waitForMicrotasks();
  expect(find('list frame').dataset).toHaveProperty('staysVisible');
});

test('a page that is covered without an animation is hidden at once', async () => {
  keepCoveredPageVisible(find('list'));
  await waitForMicrotasks();
  expect(find('list frame').dataset).not.toHaveProperty('staysVisible');
});

test('a removed page returns to the document until it has slid away', async () => {
  const frame = find('chat frame');
  animatePageClosing(find('chat'), 'upwards');
  // Must follow `animatePageClosing`, which finds the page below through the frame's sibling.
  frame.remove();
  await waitForMicrotasks();
  expect(frame.isConnected).toBe(true);
  expect(frame.ariaHidden).toBe('true');
  expect(animations).toEqual([
    ['chat frame', { transform: 'translateY(100%)' }],
    ['list', { transform: 'none' }],
  ]);
  finishAnimations.forEach((finish) => finish());
  await waitForMicrotasks();
  expect(frame.isConnected).toBe(false);
});

test('a page that replaces another one fades in, and the other one disappears at once', async () => {
  const frame = find('chat frame');
  animatePageClosing(find('chat'), 'sideways');
  // `frame` still refers to the old element, which is now detached.
  frame.outerHTML = createPage('profile');
  animatePageOpening(find('profile'), 'sideways');
  await waitForMicrotasks();
  expect(animations).toEqual([['profile', { opacity: 1 }]]);
  expect(frame.isConnected).toBe(false);
});

test('a page without an animation that is only hidden is not animated', async () => {
  // The frame stays connected, so this does not count as closing.
  animatePageClosing(find('chat'), 'sideways');
  await waitForMicrotasks();
  expect(animations).toEqual([]);
});
