/*
 * Drives `useProfileCardMotion` through a minimal rendered card and checks where the card rests
 * after presses, drags and changes of content. Commands go through `motion`, which the rendered
 * component refreshes, and fake timers then play the springs. `getState` combines the hook's flags
 * with the height from the view's animated style, so a test fails if state and height disagree.
 */
import { act, render, screen } from '@testing-library/react-native';
import { useLayoutEffect } from 'react';
import Animated, { getAnimatedStyle } from 'react-native-reanimated';
import { useProfileCardMotion } from './useProfileCardMotion';

jest.useFakeTimers();

const SNAP_HEIGHTS = { bar: 78, collapsed: 400, expanded: 680, canExpand: true };
const showFirstImage = jest.fn();
let motion: ReturnType<typeof useProfileCardMotion>;

function Card({ snapHeights = SNAP_HEIGHTS }) {
  const current = useProfileCardMotion({ snapHeights, showFirstImage });
  // Without a dependency list, this effect runs after each commit. A command from an earlier
  // render would still decide by that render's snap point and heights.
  useLayoutEffect(() => {
    motion = current;
  });
  return <Animated.View testID="card" style={current.heightStyle} />;
}

/** Runs a command, and waits until its animation has ended. */
const run = (command: () => void) =>
  act(async () => {
    command();
    await jest.advanceTimersByTimeAsync(3000);
  });

const getState = () => {
  const { isImmersive, showsWholeText, canScrollBody } = motion;
  const { height } = getAnimatedStyle(screen.getByTestId('card')) as { height: number };
  return { isImmersive, showsWholeText, canScrollBody, height: Math.round(height) };
};

const collapsed = { isImmersive: false, showsWholeText: false, canScrollBody: false, height: 400 };
const expanded = { ...collapsed, showsWholeText: true, canScrollBody: true, height: 680 };

test('presses move the card between its three heights', async () => {
  render(<Card />);
  await run(() => undefined);
  expect(getState()).toEqual(collapsed);
  await run(() => motion.changeExpanded(true));
  expect(getState()).toEqual(expanded);
  expect(showFirstImage).not.toHaveBeenCalled();

  await run(() => motion.enterImmersive());
  expect(getState()).toEqual({ ...collapsed, isImmersive: true, height: 78 });
  await run(() => motion.enterDetail());
  expect(getState()).toEqual(collapsed);
  // One call on the way to the bar and one on the way back. Expanding before that did not involve
  // the bar.
  expect(showFirstImage).toHaveBeenCalledTimes(2);
});

test('a press during an animation replaces the animation', async () => {
  render(<Card />);
  await act(async () => {
    motion.enterImmersive();
    await jest.advanceTimersByTimeAsync(100);
  });
  expect(getState().height).toBeLessThan(400);
  // The interrupted spring reports that it did not finish, so it neither unlocks drags nor puts
  // the card at rest in the bar.
  await run(() => motion.changeExpanded(true));
  expect(getState()).toEqual(expanded);
});

/** Drags the card up by a distance in points, and releases it. */
async function dragUp(distance: number): Promise<void> {
  const { onStart, onUpdate, onEnd } = motion.cardDrag.handlers;
  const event = { translationY: -distance, velocityY: 0 } as never;
  await act(async () => {
    onStart?.(event);
    onUpdate?.(event);
    onEnd?.(event, true);
    await jest.advanceTimersByTimeAsync(3000);
  });
}

test('a drag moves the card to the nearest height', async () => {
  render(<Card />);
  await run(() => undefined);
  // 400 + 200 = 600, which is nearer to 680 than to 400.
  await dragUp(200);
  expect(getState()).toEqual(expanded);
  await dragUp(-200);
  expect(getState()).toEqual(collapsed);
  // 400 - 250 = 150, which is nearer to 78 than to 400.
  await dragUp(-250);
  expect(getState()).toEqual({ ...collapsed, isImmersive: true, height: 78 });
  await dragUp(250);
  expect(getState()).toEqual(collapsed);
});

test('a bar that is dragged a little returns, and shows the first image again', async () => {
  render(<Card />);
  await run(() => motion.enterImmersive());
  // Forget the call made by entering the bar, so that only the drag is counted below.
  showFirstImage.mockClear();
  await dragUp(20);
  expect(getState()).toEqual({ ...collapsed, isImmersive: true, height: 78 });
  expect(showFirstImage).toHaveBeenCalledTimes(1);
});

test('a press during a drag ends the drag', async () => {
  render(<Card />);
  await run(() => undefined);
  const { onStart, onUpdate, onEnd } = motion.cardDrag.handlers;
  // Upward to 600. If the drag survived the press, its release would expand the card.
  const event = { translationY: -200, velocityY: 0 } as never;
  await run(() => {
    onStart?.(event);
    onUpdate?.(event);
    motion.enterImmersive();
  });
  // After the press, the rest of the drag must have no effect.
  await run(() => {
    onUpdate?.(event);
    onEnd?.(event, true);
  });
  expect(getState()).toEqual({ ...collapsed, isImmersive: true, height: 78 });
});

test('drags are ignored until the animation after a press has ended', async () => {
  render(<Card />);
  await run(() => undefined);
  await act(async () => {
    motion.changeExpanded(true);
    await jest.advanceTimersByTimeAsync(50);
  });
  // `onStart` returns early while drags are locked, so the update and the release find no current
  // drag. The timers in `dragUp` then let the spring finish, which unlocks the next drag.
  await dragUp(-300);
  expect(getState()).toEqual(expanded);
  await dragUp(-200);
  expect(getState()).toEqual(collapsed);
});

test('an expanded card collapses when its new text is too short', async () => {
  render(<Card />);
  await run(() => motion.changeExpanded(true));
  const snapHeights = { ...SNAP_HEIGHTS, collapsed: 300, expanded: 300, canExpand: false };
  await run(() => screen.rerender(<Card snapHeights={snapHeights} />));
  expect(getState()).toEqual({ ...collapsed, height: 300 });
  await run(() => motion.changeExpanded(true));
  expect(getState()).toEqual({ ...collapsed, height: 300 });
});

test('a card stays collapsed if its text becomes too short at the same moment as a press', async () => {
  render(<Card />);
  await run(() => undefined);
  const snapHeights = { ...SNAP_HEIGHTS, expanded: SNAP_HEIGHTS.collapsed, canExpand: false };
  // The press starts a spring to 680, then the new heights forbid expansion. The position returns
  // to rest at `collapsed`, and setting the height to 400 cancels that spring.
  await run(() => {
    motion.changeExpanded(true);
    screen.rerender(<Card snapHeights={snapHeights} />);
  });
  expect(getState()).toEqual(collapsed);
});
