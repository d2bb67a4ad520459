import { useEffect, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { ROLE_PROFILE_CARD } from '../cardGeometry';
import {
  clamp,
  detailProgress,
  findRestingStop,
  getDragRange,
  isSwipeDown,
  isSwipeUp,
  type CardStops,
} from './gestures';

const SPRING = { damping: 22, stiffness: 220, mass: 0.9 };
const INITIAL_HEIGHT: number = ROLE_PROFILE_CARD.collapsedHeight;

/** What the profile shows: the card, or only the images with a small bar. */
interface ProfilePresentation {
  presentation: 'detail' | 'immersive';
  /**
   * Whether the card shows its whole text. Has no effect while the text is so short that the card
   * cannot be expanded.
   */
  shouldExpand: boolean;
}

interface MotionState extends ProfilePresentation {
  /**
   * The id of the drag or the animation that moves the card. Undefined while the card does not
   * move.
   */
  motionId?: number;
}

let lastMotionId = 0;
/**
 * Returns a new id for a drag or an animation. When the movement ends, a comparison with the
 * current id shows whether another movement has replaced it.
 */
function createMotionId(): number {
  lastMotionId += 1;
  return lastMotionId;
}

interface MotionInput {
  /** The heights at which the card can rest. They are estimates until the card is measured. */
  stops: CardStops;
  isMeasured: boolean;
  /** Whether the profile has no content for a card, and only shows the bar. */
  isBarOnly: boolean;
  showFirstImage: () => void;
}

/**
 * Moves a profile's card between three heights: the bar, the collapsed and the expanded card. The
 * user drags the card, swipes over the images behind it, or presses a button. In the immersive
 * presentation, only the bar covers the images.
 */
export function useProfileMotion({
  stops: { bar, collapsed, expanded, canExpand },
  isMeasured,
  isBarOnly,
  showFirstImage,
}: MotionInput) {
  const [state, setState] = useState<MotionState>({ presentation: 'detail', shouldExpand: false });
  const { shouldExpand } = state;
  const isMoving = state.motionId !== undefined;
  const isImmersive = isBarOnly || state.presentation === 'immersive';
  // Collapse the card if its content has changed and is now too short for an expanded card.
  if (shouldExpand && isMeasured && !canExpand && !isImmersive) {
    setState({ presentation: 'detail', shouldExpand: false });
  }

  // Gestures and animations run on the UI thread, which reads these values.
  const height = useSharedValue(INITIAL_HEIGHT);
  const stops = useSharedValue({ bar, collapsed, expanded, canExpand });
  const drag = useSharedValue({
    isActive: false,
    startHeight: INITIAL_HEIGHT,
    floor: INITIAL_HEIGHT,
    ceil: INITIAL_HEIGHT,
  });
  /**
   * The id of the current animation if a press has started it, otherwise 0. Drags are ignored until
   * this animation ends.
   */
  const lockingMotionId = useSharedValue(0);

  // Adapt the card's height to its content while no drag or animation moves the card.
  useEffect(() => {
    if (!isMeasured) return;
    stops.set({ bar, collapsed, expanded, canExpand });
    if (isMoving) return;
    const detailHeight = shouldExpand && canExpand ? expanded : collapsed;
    const target = isImmersive ? bar : detailHeight;
    if (Math.abs(height.get() - target) > 1) height.set(target);
  }, [
    isMeasured,
    isMoving,
    isImmersive,
    shouldExpand,
    bar,
    collapsed,
    expanded,
    canExpand,
    height,
    stops,
  ]);

  /**
   * Moves the card to a height, and sets the next presentation at the end of the animation. If a
   * press has started the animation, drags are ignored until it ends.
   */
  const animateTo = (target: number, next: ProfilePresentation, isPress: boolean) => {
    const motionId = createMotionId();
    if (isPress) lockingMotionId.set(motionId);
    setState({
      ...next,
      motionId,
      // While the card shrinks to the bar, keep the text as it is, whole or shortened.
      shouldExpand: next.presentation === 'immersive' ? shouldExpand : next.shouldExpand,
    });
    // Also called if another drag or animation has interrupted this one. The state then has another
    // `motionId`, and must not change.
    const finish = () => setState((now) => (now.motionId === motionId ? next : now));
    height.set(
      withSpring(target, SPRING, () => {
        if (lockingMotionId.get() === motionId) lockingMotionId.set(0);
        scheduleOnRN(finish);
      }),
    );
  };

  const changeExpanded = (isExpanded: boolean, isPress = true) => {
    if (isExpanded && !canExpand) return;
    const target = isExpanded ? expanded : collapsed;
    animateTo(target, { presentation: 'detail', shouldExpand: isExpanded }, isPress);
  };
  const enterImmersive = () => {
    if (isBarOnly) return;
    showFirstImage();
    animateTo(bar, { presentation: 'immersive', shouldExpand: false }, true);
  };
  const enterDetail = () => {
    if (isBarOnly) return;
    showFirstImage();
    animateTo(collapsed, { presentation: 'detail', shouldExpand: false }, true);
  };

  // `startDrag` and `endDrag` run on the JavaScript thread, the callbacks of the gestures on the UI
  // thread.
  const startDrag = () => {
    const motionId = createMotionId();
    setState((now) => ({ ...now, motionId }));
  };
  const endDrag = (stop: ReturnType<typeof findRestingStop>) => {
    if (stop === 'bar') enterImmersive();
    else if (isImmersive) enterDetail();
    else changeExpanded(stop === 'expanded', false);
  };
  const cardDrag = Gesture.Pan()
    .activeOffsetY([-12, 12])
    .failOffsetX([-24, 24])
    .onStart(() => {
      if (lockingMotionId.get()) return;
      const startHeight = height.get();
      drag.set({ isActive: true, startHeight, ...getDragRange(startHeight, stops.get()) });
      scheduleOnRN(startDrag);
    })
    .onUpdate(({ translationY }) => {
      const { isActive, startHeight, floor, ceil } = drag.get();
      if (isActive && !lockingMotionId.get())
        height.set(clamp(startHeight - translationY, floor, ceil));
    })
    .onEnd(({ velocityY }, isDone) => {
      const range = drag.get();
      drag.set({ ...range, isActive: false });
      if (!range.isActive || lockingMotionId.get()) return;
      // If the system cancels the drag, the card still has to move to a stop.
      const velocity = isDone ? velocityY : 0;
      scheduleOnRN(endDrag, findRestingStop(height.get(), velocity, range, stops.get()));
    });

  /**
   * Handles a swipe over the images. A swipe up expands the card. A swipe down collapses the card,
   * or hides it if it is already collapsed.
   */
  const swipeBackground = (translationY: number, velocityY: number) => {
    if (isSwipeUp(translationY, velocityY)) {
      changeExpanded(true);
    } else if (isSwipeDown(translationY, velocityY)) {
      if (shouldExpand) changeExpanded(false);
      else enterImmersive();
    }
  };
  const backgroundGesture = Gesture.Exclusive(
    Gesture.Pan()
      .activeOffsetY([-20, 20])
      .failOffsetX([-10, 10])
      .onEnd(({ translationY, velocityY }, isDone) => {
        if (isDone) scheduleOnRN(swipeBackground, translationY, velocityY);
      }),
    Gesture.Tap()
      .maxDistance(10)
      .onEnd((_, isDone) => {
        if (isDone) scheduleOnRN(enterImmersive);
      }),
  );

  const heightStyle = useAnimatedStyle(() => ({ height: height.get() }));
  const detailStyle = useAnimatedStyle(() => ({
    opacity: detailProgress(height.get(), stops.get().collapsed, stops.get().bar),
  }));
  const immersiveStyle = useAnimatedStyle(() => ({
    opacity: 1 - detailProgress(height.get(), stops.get().collapsed, stops.get().bar),
  }));

  return {
    isImmersive,
    canExpand: isMeasured && canExpand,
    isExpanded: shouldExpand && canExpand,
    canScrollBody: shouldExpand && !isMoving,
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
