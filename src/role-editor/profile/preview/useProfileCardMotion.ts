import { useState } from 'react';
import { createBackgroundImageGesture, type CardSnapPoint, type CardSnapHeights } from './gestures';
import { useCardDrag } from './useCardDrag';
import { useCardAnimation } from './useCardAnimation';

interface CardMotionState {
  /**
   * The snap point at which the card rests, or to which the card is moving. At `bar`, only a small
   * bar covers the images.
   */
  snapPoint: CardSnapPoint;
  /** Whether the card shows its whole text instead of a shortened text. */
  showsWholeText: boolean;
  /** The id of the drag or animation that is moving the card. Undefined while the card rests. */
  motionId?: symbol;
}

const createRestingState = (snapPoint: CardSnapPoint): CardMotionState => ({
  snapPoint,
  showsWholeText: snapPoint === 'expanded',
});

/** Returns the state of the card during the animation to a new height. */
const getStateDuringAnimation = (
  { showsWholeText }: CardMotionState,
  snapPoint: CardSnapPoint,
  motionId: symbol,
): CardMotionState => ({
  snapPoint,
  // While the card shrinks to the bar, do not switch from the whole text to the shortened text,
  // because the user would see the switch.
  showsWholeText: snapPoint === 'bar' ? showsWholeText : snapPoint === 'expanded',
  motionId,
});

/**
 * Returns the state after an animation has ended. If `motionId` has changed, another drag or
 * animation already moves the card, so the state stays the same.
 */
const getStateAfterAnimation = (state: CardMotionState, motionId: symbol): CardMotionState =>
  state.motionId === motionId ? createRestingState(state.snapPoint) : state;

interface ProfileCardMotionOptions {
  /** The heights at which the card can rest. They are estimates until the card is measured. */
  snapHeights: CardSnapHeights;
  isMeasured: boolean;
  /**
   * Whether the profile has neither texts nor tags. The screen then shows no card, only a bar with
   * the role's name.
   */
  isBarOnly: boolean;
  showFirstImage: () => void;
}

/**
 * Moves a profile's card between three heights: the bar, the collapsed and the expanded card. The
 * user drags the card, swipes over the images behind it, or presses a button.
 */
export function useProfileCardMotion({
  snapHeights,
  isMeasured,
  isBarOnly,
  showFirstImage,
}: ProfileCardMotionOptions) {
  const [state, setState] = useState(() => createRestingState('collapsed'));
  const isMoving = state.motionId !== undefined;
  const snapPoint = isBarOnly ? 'bar' : state.snapPoint;
  /** Whether only the small bar covers the images, and not the card with the role's details. */
  const isImmersive = snapPoint === 'bar';
  // Collapse the card if its content has changed and is now too short for an expanded card.
  if (snapPoint === 'expanded' && isMeasured && !snapHeights.canExpand) {
    setState(createRestingState('collapsed'));
  }

  const { animatedHeight, isDragLocked, animateTo, ...styles } = useCardAnimation({
    snapHeights,
    restingHeight: isMeasured && !isMoving ? snapHeights[snapPoint] : undefined,
  });

  /** Moves the card to a snap point. With `locksDrags`, the user cannot drag the card until it rests. */
  const moveTo = (target: CardSnapPoint, { locksDrags }: { locksDrags: boolean }) => {
    const motionId = Symbol('animation');
    setState((now) => getStateDuringAnimation(now, target, motionId));
    animateTo(snapHeights[target], {
      locksDrags,
      onEnd: () => setState((now) => getStateAfterAnimation(now, motionId)),
    });
  };

  const changeExpanded = (isExpanded: boolean) => {
    if (isExpanded && !snapHeights.canExpand) return;
    moveTo(isExpanded ? 'expanded' : 'collapsed', { locksDrags: true });
  };
  /** Shows either the small bar or the card. Does nothing if the profile has no card. */
  const switchTo = (target: 'bar' | 'collapsed') => {
    if (isBarOnly) return;
    showFirstImage();
    moveTo(target, { locksDrags: true });
  };
  /** Shows the bar instead of the card. */
  const enterImmersive = () => switchTo('bar');
  /**
   * Replaces the small bar with the card that shows the role's details. The card is collapsed at
   * first, so it shows only the beginning of a long text.
   */
  const enterDetail = () => switchTo('collapsed');

  const cardDrag = useCardDrag({
    height: animatedHeight,
    isLocked: isDragLocked,
    snapHeights,
    onStart: () => {
      const motionId = Symbol('drag');
      setState((now) => ({ ...now, motionId }));
    },
    onRelease: (target) => {
      if (target === 'bar') enterImmersive();
      else if (isImmersive) enterDetail();
      // Do not lock drags during this animation, so that the user can grab the moving card.
      else moveTo(target, { locksDrags: false });
    },
  });
  const backgroundGesture = createBackgroundImageGesture({
    onPress: enterImmersive,
    onSwipeUp: () => changeExpanded(true),
    onSwipeDown: () => {
      if (snapPoint === 'expanded') changeExpanded(false);
      else enterImmersive();
    },
  });

  return {
    isImmersive,
    canExpand: isMeasured && snapHeights.canExpand,
    isExpanded: state.showsWholeText && snapHeights.canExpand,
    canScrollBody: state.showsWholeText && !isMoving,
    changeExpanded,
    enterImmersive,
    enterDetail,
    cardDrag,
    backgroundGesture,
    ...styles,
  };
}
