import { useState } from 'react';
import { createBackgroundImageGesture, type CardSnapPoint, type CardSnapHeights } from './gestures';
import { useCardDrag } from './useCardDrag';
import { useProfileCardHeightAnimation } from './useProfileCardHeightAnimation';

interface CardMotionState {
  /**
   * The snap point at which the card rests, or to which the card is moving. At `bar`, only a small
   * bar covers the images.
   */
  snapPoint: CardSnapPoint;
  /** Whether the card shows its whole text instead of a shortened text. */
  showsWholeText: boolean;
  /** Whether a drag or an animation is moving the card. */
  isMoving: boolean;
}

const createRestingState = (snapPoint: CardSnapPoint): CardMotionState => ({
  snapPoint,
  showsWholeText: snapPoint === 'expanded',
  isMoving: false,
});

interface ProfileCardMotionOptions {
  /** The heights at which the card can rest. They are estimates until the card is measured. */
  snapHeights: CardSnapHeights;
  isMeasured: boolean;
  showFirstImage: () => void;
}

/**
 * Moves a profile's card between three snap points: the bar, the collapsed and the expanded card.
 * The user drags the card, swipes over the images behind it, or presses a button.
 */
export function useProfileCardMotion({
  snapHeights,
  isMeasured,
  showFirstImage,
}: ProfileCardMotionOptions) {
  const [{ snapPoint, showsWholeText, isMoving }, setState] = useState(() =>
    createRestingState('collapsed'),
  );
  const canExpand = isMeasured && snapHeights.canExpand;
  // Collapse the card if its content has changed and is now too short for an expanded card.
  if (snapPoint === 'expanded' && !canExpand) setState(createRestingState('collapsed'));

  const { animatedHeight, isDragLocked, animateTo, ...styles } = useProfileCardHeightAnimation({
    snapHeights,
    restingHeight: isMeasured && !isMoving ? snapHeights[snapPoint] : undefined,
  });

  /**
   * Moves the card to a snap point. With `locksDrags`, the user cannot drag the card until the
   * animation has finished.
   */
  const moveTo = (target: CardSnapPoint, { locksDrags }: { locksDrags: boolean }) => {
    setState((now) => ({
      snapPoint: target,
      // While the card shrinks to the bar, do not switch from the whole text to the shortened text,
      // because the user would see the switch.
      showsWholeText: target === 'bar' ? now.showsWholeText : target === 'expanded',
      isMoving: true,
    }));
    animateTo(snapHeights[target], {
      locksDrags,
      onRest: () => setState(createRestingState(target)),
    });
  };

  /** Shows only the small bar, so that the user can swipe through the images. */
  const enterImmersive = () => {
    showFirstImage();
    moveTo('bar', { locksDrags: true });
  };
  /** Shows the profile card again after `enterImmersive`. The card is then collapsed. */
  const enterDetail = () => {
    showFirstImage();
    moveTo('collapsed', { locksDrags: true });
  };
  const changeExpanded = (isExpanded: boolean) => {
    if (isExpanded && !canExpand) return;
    moveTo(isExpanded ? 'expanded' : 'collapsed', { locksDrags: true });
  };

  const cardDrag = useCardDrag({
    height: animatedHeight,
    isLocked: isDragLocked,
    snapHeights,
    onStart: () => setState((now) => ({ ...now, isMoving: true })),
    onRelease: (target) => {
      if (target === 'bar') enterImmersive();
      else if (snapPoint === 'bar') enterDetail();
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
    /**
     * Whether the small bar is shown instead of the card, so that the user can swipe through the
     * images.
     */
    isImmersive: snapPoint === 'bar',
    canExpand,
    showsWholeText,
    canScrollBody: showsWholeText && !isMoving,
    changeExpanded,
    enterImmersive,
    enterDetail,
    cardDrag,
    backgroundGesture,
    ...styles,
  };
}
