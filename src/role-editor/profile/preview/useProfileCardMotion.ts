import { useState } from 'react';
import { createBackgroundGesture, type CardSnapPoint, type CardSnapHeights } from './gestures';
import { useCardDrag } from './useCardDrag';
import { useCardAnimation } from './useCardAnimation';

interface CardMotionState {
  /**
   * Where the card rests, or will rest after the current animation. At the snap point `bar`, only a small
   * bar covers the images.
   */
  snapPoint: CardSnapPoint;
  /** Whether the card shows its whole text instead of a shortened text. */
  showsWholeText: boolean;
  /**
   * Identifies the drag or the animation that moves the card. Undefined while the card does not
   * move.
   */
  motionId?: symbol;
}

const createRestingState = (snapPoint: CardSnapPoint): CardMotionState => ({
  snapPoint,
  showsWholeText: snapPoint === 'expanded',
});

/** Returns the state while the card moves to a snap point. */
const getStateDuringAnimation = (
  { showsWholeText }: CardMotionState,
  snapPoint: CardSnapPoint,
  motionId: symbol,
): CardMotionState => ({
  snapPoint,
  // While the card shrinks to the bar, do not switch between the whole and the shortened text.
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
  /** Whether the profile has no content for a card, and only shows the bar. */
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
  /**
   * Whether the profile shows the bar, so that the images fill the screen. If not, it shows its
   * details in the card.
   */
  const isImmersive = isBarOnly || state.snapPoint === 'bar';
  // Collapse the card if its content has changed and is now too short for an expanded card.
  if (state.snapPoint === 'expanded' && isMeasured && !snapHeights.canExpand && !isBarOnly) {
    setState(createRestingState('collapsed'));
  }

  const { animatedHeight, isDragLocked, animateTo, ...styles } = useCardAnimation({
    snapHeights,
    restingHeight:
      isMeasured && !isMoving ? snapHeights[isImmersive ? 'bar' : state.snapPoint] : undefined,
  });

  /** Moves the card to a snap point. With `locksDrags`, the user cannot drag the card until it rests. */
  const moveTo = (snapPoint: CardSnapPoint, { locksDrags }: { locksDrags: boolean }) => {
    const motionId = Symbol('animation');
    setState((now) => getStateDuringAnimation(now, snapPoint, motionId));
    animateTo(snapHeights[snapPoint], {
      locksDrags,
      onEnd: () => setState((now) => getStateAfterAnimation(now, motionId)),
    });
  };

  const changeExpanded = (isExpanded: boolean) => {
    if (isExpanded && !snapHeights.canExpand) return;
    moveTo(isExpanded ? 'expanded' : 'collapsed', { locksDrags: true });
  };
  /** Switches between the bar and the collapsed card. */
  const switchTo = (snapPoint: 'bar' | 'collapsed') => {
    if (isBarOnly) return;
    showFirstImage();
    moveTo(snapPoint, { locksDrags: true });
  };
  /** Shows the bar instead of the card. */
  const enterImmersive = () => switchTo('bar');
  /** Shows the collapsed card instead of the bar. */
  const enterDetail = () => switchTo('collapsed');

  const cardDrag = useCardDrag({
    height: animatedHeight,
    isLocked: isDragLocked,
    snapHeights,
    onStart: () => {
      const motionId = Symbol('drag');
      setState((now) => ({ ...now, motionId }));
    },
    onRelease: (snapPoint) => {
      if (snapPoint === 'bar') enterImmersive();
      else if (isImmersive) enterDetail();
      // Allow drags during this animation, so that the user can catch the card while it moves.
      else moveTo(snapPoint, { locksDrags: false });
    },
  });
  const backgroundGesture = createBackgroundGesture({
    onPress: enterImmersive,
    onSwipeUp: () => changeExpanded(true),
    onSwipeDown: () => {
      if (state.snapPoint === 'expanded') changeExpanded(false);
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
