import { useEffect, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { ROLE_PROFILE_CARD } from '../cardGeometry';
import {
  clamp,
  detailProgress,
  dragRange,
  isSwipeDown,
  isSwipeUp,
  restOf,
  type CardStops,
} from './gestures';

const SPRING = { damping: 22, stiffness: 220, mass: 0.9 };
const START: number = ROLE_PROFILE_CARD.collapsedHeight;

interface MotionState {
  presentation: 'detail' | 'immersive';
  wantsExpanded: boolean;
  /** The drag or the spring that has the card. */
  motion?: number;
}

let motions = 0;

interface MotionInput {
  /** The heights to stand at, which are guesses until the card is measured. */
  stops: CardStops;
  isMeasured: boolean;
  /** The profile has nothing to show in a card. */
  isBarOnly: boolean;
  showFirstPicture: () => void;
}

/**
 * Takes the card from bar to full height and back: by finger, by press, and when its content
 * changes. In the immersive view the pictures have the screen to themselves.
 */
export function useProfileMotion({
  stops: { bar, collapsed, expanded, canExpand },
  isMeasured,
  isBarOnly,
  showFirstPicture,
}: MotionInput) {
  const [state, setState] = useState<MotionState>({ presentation: 'detail', wantsExpanded: false });
  const { wantsExpanded } = state;
  const isMoving = state.motion !== undefined;
  const isImmersive = isBarOnly || state.presentation === 'immersive';
  // The content has shrunk below what is worth expanding.
  if (wantsExpanded && isMeasured && !canExpand && !isImmersive) {
    setState({ presentation: 'detail', wantsExpanded: false });
  }

  const height = useSharedValue(START);
  const places = useSharedValue({ bar, collapsed, expanded, canExpand });
  const drag = useSharedValue({ isHeld: false, from: START, floor: START, ceil: START });
  /** The spring that a press has set off. No drag is to fight it. */
  const lock = useSharedValue(0);

  useEffect(() => {
    if (!isMeasured) return;
    places.set({ bar, collapsed, expanded, canExpand });
    if (isMoving) return;
    const target = isImmersive ? bar : wantsExpanded && canExpand ? expanded : collapsed;
    if (Math.abs(height.get() - target) > 1) height.set(target);
  }, [
    isMeasured,
    isMoving,
    isImmersive,
    wantsExpanded,
    bar,
    collapsed,
    expanded,
    canExpand,
    height,
    places,
  ]);

  const glide = (to: number, next: Omit<MotionState, 'motion'>, byPress: boolean) => {
    const motion = ++motions;
    if (byPress) lock.set(motion);
    setState({
      ...next,
      motion,
      // What shrinks to the bar keeps its content on the way.
      wantsExpanded: next.presentation === 'immersive' ? wantsExpanded : next.wantsExpanded,
    });
    // Also after an interruption, unless something else moves the card by then.
    const end = () => setState((now) => (now.motion === motion ? next : now));
    height.set(
      withSpring(to, SPRING, () => {
        if (lock.get() === motion) lock.set(0);
        scheduleOnRN(end);
      }),
    );
  };

  const changeExpanded = (next: boolean, byPress = true) => {
    if (next && !canExpand) return;
    glide(next ? expanded : collapsed, { presentation: 'detail', wantsExpanded: next }, byPress);
  };
  const enterImmersive = () => {
    if (isBarOnly) return;
    showFirstPicture();
    glide(bar, { presentation: 'immersive', wantsExpanded: false }, true);
  };
  const enterDetail = () => {
    if (isBarOnly) return;
    showFirstPicture();
    glide(collapsed, { presentation: 'detail', wantsExpanded: false }, true);
  };

  const hold = () => setState((now) => ({ ...now, motion: ++motions }));
  const letGo = (place: ReturnType<typeof restOf>) => {
    if (place === 'bar') enterImmersive();
    else if (isImmersive) enterDetail();
    else changeExpanded(place === 'expanded', false);
  };
  const cardDrag = Gesture.Pan()
    .activeOffsetY([-12, 12])
    .failOffsetX([-24, 24])
    .onStart(() => {
      if (lock.get()) return;
      const from = height.get();
      drag.set({ isHeld: true, from, ...dragRange(from, places.get()) });
      scheduleOnRN(hold);
    })
    .onUpdate(({ translationY }) => {
      const { isHeld, from, floor, ceil } = drag.get();
      if (isHeld && !lock.get()) height.set(clamp(from - translationY, floor, ceil));
    })
    .onEnd(({ velocityY }, isDone) => {
      const range = drag.get();
      drag.set({ ...range, isHeld: false });
      if (!range.isHeld || lock.get()) return;
      // A drag that the system takes away still leaves the card somewhere.
      scheduleOnRN(letGo, restOf(height.get(), isDone ? velocityY : 0, range, places.get()));
    });

  const swipe = (translationY: number, velocityY: number) => {
    if (isSwipeUp(translationY, velocityY)) changeExpanded(true);
    else if (!isSwipeDown(translationY, velocityY)) return;
    else if (wantsExpanded) changeExpanded(false);
    else enterImmersive();
  };
  const backgroundGesture = Gesture.Exclusive(
    Gesture.Pan()
      .activeOffsetY([-20, 20])
      .failOffsetX([-10, 10])
      .onEnd(({ translationY, velocityY }, isDone) => {
        if (isDone) scheduleOnRN(swipe, translationY, velocityY);
      }),
    Gesture.Tap()
      .maxDistance(10)
      .onEnd((_, isDone) => {
        if (isDone) scheduleOnRN(enterImmersive);
      }),
  );

  const heightStyle = useAnimatedStyle(() => ({ height: height.get() }));
  const detailStyle = useAnimatedStyle(() => ({
    opacity: detailProgress(height.get(), places.get().collapsed, places.get().bar),
  }));
  const immersiveStyle = useAnimatedStyle(() => ({
    opacity: 1 - detailProgress(height.get(), places.get().collapsed, places.get().bar),
  }));

  return {
    isImmersive,
    canExpand: isMeasured && canExpand,
    isExpanded: wantsExpanded && canExpand,
    canScrollBody: wantsExpanded && !isMoving,
    changeExpanded,
    enterImmersive,
    enterDetail,
    cardDrag,
    backgroundGesture,
    heightStyle,
    detailStyle,
    immersiveStyle,
  };
}
