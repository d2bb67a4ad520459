import { useState } from 'react';
import { createBackgroundGesture, type CardStop, type CardStops } from './gestures';
import { useCardDrag } from './useCardDrag';
import { useCardAnimation } from './useCardAnimation';

interface MotionState {
  /**
   * Where the card rests, or will rest after the current animation. At the stop `bar`, only a small
   * bar covers the images.
   */
  stop: CardStop;
  /** Whether the card shows its whole text instead of a shortened text. */
  showsWholeText: boolean;
  /**
   * Identifies the drag or the animation that moves the card. Undefined while the card does not
   * move.
   */
  motionId?: symbol;
}

/** Returns the state of a card that rests at a stop. */
const getRestingState = (stop: CardStop): MotionState => ({
  stop,
  showsWholeText: stop === 'expanded',
});

interface ProfileMotionOptions {
  /** The heights at which the card can rest. They are estimates until the card is measured. */
  stops: CardStops;
  isMeasured: boolean;
  /** Whether the profile has no content for a card, and only shows the bar. */
  isBarOnly: boolean;
  showFirstImage: () => void;
}

/**
 * Moves a profile's card between three heights: the bar, the collapsed and the expanded card. The
 * user drags the card, swipes over the images behind it, or presses a button.
 */
export function useProfileMotion({
  stops,
  isMeasured,
  isBarOnly,
  showFirstImage,
}: ProfileMotionOptions) {
  const [state, setState] = useState(() => getRestingState('collapsed'));
  const isMoving = state.motionId !== undefined;
  const isImmersive = isBarOnly || state.stop === 'bar';
  // Collapse the card if its content has changed and is now too short for an expanded card.
  if (state.stop === 'expanded' && isMeasured && !stops.canExpand && !isBarOnly) {
    setState(getRestingState('collapsed'));
  }

  const { animatedHeight, isDragLocked, animateTo, ...styles } = useCardAnimation({
    stops,
    restingHeight: isMeasured && !isMoving ? stops[isImmersive ? 'bar' : state.stop] : undefined,
  });

  /** Moves the card to a stop. With `locksDrags`, the user cannot drag the card until it rests. */
  const moveTo = (stop: CardStop, { locksDrags }: { locksDrags: boolean }) => {
    const motionId = Symbol('animation');
    const restingState = getRestingState(stop);
    setState(({ showsWholeText }) => {
      // While the card shrinks to the bar, do not switch between the whole and the shortened text.
      if (stop === 'bar') return { stop, showsWholeText, motionId };
      return { ...restingState, motionId };
    });
    // `finish` also runs if another drag or animation has interrupted this animation. In this case,
    // `motionId` has changed, so keep the state.
    const finish = () => setState((now) => (now.motionId === motionId ? restingState : now));
    animateTo(stops[stop], { locksDrags, onEnd: finish });
  };

  const changeExpanded = (isExpanded: boolean) => {
    if (isExpanded && !stops.canExpand) return;
    moveTo(isExpanded ? 'expanded' : 'collapsed', { locksDrags: true });
  };
  /** Hides the card, so that only the bar covers the images. */
  const enterImmersive = () => {
    if (isBarOnly) return;
    showFirstImage();
    moveTo('bar', { locksDrags: true });
  };
  /** Shows the collapsed card instead of the bar. */
  const enterDetail = () => {
    if (isBarOnly) return;
    showFirstImage();
    moveTo('collapsed', { locksDrags: true });
  };

  const cardDrag = useCardDrag({
    height: animatedHeight,
    isLocked: isDragLocked,
    stops,
    onStart: () => {
      const motionId = Symbol('drag');
      setState((now) => ({ ...now, motionId }));
    },
    onRelease: (stop) => {
      if (stop === 'bar') enterImmersive();
      else if (isImmersive) enterDetail();
      // Allow drags during this animation, so that the user can catch the card while it moves.
      else moveTo(stop, { locksDrags: false });
    },
  });
  const backgroundGesture = createBackgroundGesture({
    onPress: enterImmersive,
    onSwipeUp: () => changeExpanded(true),
    onSwipeDown: () => {
      if (state.stop === 'expanded') changeExpanded(false);
      else enterImmersive();
    },
  });

  return {
    isImmersive,
    canExpand: isMeasured && stops.canExpand,
    isExpanded: state.showsWholeText && stops.canExpand,
    canScrollBody: state.showsWholeText && !isMoving,
    changeExpanded,
    enterImmersive,
    enterDetail,
    cardDrag,
    backgroundGesture,
    ...styles,
  };
}
