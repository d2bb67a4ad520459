import { useEffect, useState } from 'react';
import { useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { CardSnapHeights, CardSnapPoint } from './gestures';
import { useCardDrag, type CardDrag } from './useCardDrag';

const SPRING = { damping: 22, stiffness: 220, mass: 0.9 };

interface CardPosition {
  /**
   * The snap point at which the card rests, or to which the card is moving. During a drag, the snap
   * point from which the drag began.
   */
  snapPoint: CardSnapPoint;
  /** Whether a drag or an animation is moving the card. */
  isMoving: boolean;
  /** Whether the card shows its whole text instead of a shortened text. */
  showsWholeText: boolean;
}

const createRestingPosition = (snapPoint: CardSnapPoint): CardPosition => ({
  snapPoint,
  isMoving: false,
  showsWholeText: snapPoint === 'expanded',
});

/** Returns the new position of a card that begins to move to `target`. */
const createMovement = (from: CardPosition, target: CardSnapPoint): CardPosition => ({
  snapPoint: target,
  isMoving: true,
  // While the card shrinks to the bar, do not switch from the whole text to the shortened text,
  // because the user would see the switch.
  showsWholeText: target === 'bar' ? from.showsWholeText : target === 'expanded',
});

interface CardPositionOptions {
  /** The heights at which the card can rest. They change with the card's content. */
  snapHeights: CardSnapHeights;
  /**
   * Called before an animation from or to the card's smallest size, the bar. Also called before the
   * bar returns to this size after a short drag.
   */
  onMoveFromOrToBar: () => void;
}

/**
 * Moves a card between its snap points, after drags and when `moveTo` is called. `height` changes on
 * the UI thread, without re-rendering.
 */
export function useCardPosition({ snapHeights, onMoveFromOrToBar }: CardPositionOptions) {
  const [position, setPosition] = useState(() => createRestingPosition('collapsed'));
  const height = useSharedValue(snapHeights.collapsed);
  const currentDrag = useSharedValue<CardDrag | null>(null);
  const areDragsLocked = useSharedValue(false);

  // Collapse the card if its content has changed and is now too short for an expanded card.
  if (position.snapPoint === 'expanded' && !snapHeights.canExpand) {
    setPosition(createRestingPosition('collapsed'));
  }

  const snapHeight = snapHeights[position.snapPoint];
  useEffect(() => {
    if (position.isMoving) return;
    // If the content became too short to expand the card, `height.set` cancels an animation that is
    // still expanding it. A cancelled animation does not unlock drags, so unlock them here.
    height.set(snapHeight);
    areDragsLocked.set(false);
  }, [position, snapHeight, height, areDragsLocked]);

  const isFromOrToBar = (target: CardSnapPoint) => position.snapPoint === 'bar' || target === 'bar';

  /** With `locksDrags`, ends the current drag, and ignores new drags until the animation ends. */
  const animateTo = (target: CardSnapPoint, { locksDrags }: { locksDrags: boolean }) => {
    if (isFromOrToBar(target)) onMoveFromOrToBar();
    const movement = createMovement(position, target);
    setPosition(movement);
    // If a drag or another animation has begun to move the card in the meantime, do nothing.
    const rest = () =>
      setPosition((now) => (now === movement ? createRestingPosition(target) : now));

    areDragsLocked.set(locksDrags);
    if (locksDrags) currentDrag.set(null);
    height.set(
      withSpring(snapHeights[target], SPRING, (isFinished) => {
        if (!isFinished) return;
        areDragsLocked.set(false);
        scheduleOnRN(rest);
      }),
    );
  };

  const dragGesture = useCardDrag({
    height,
    currentDrag,
    isLocked: areDragsLocked,
    snapHeights,
    onStart: () => setPosition((now) => ({ ...now, isMoving: true })),
    onRelease: (target) => animateTo(target, { locksDrags: isFromOrToBar(target) }),
  });

  return {
    position,
    height,
    moveTo: (target: CardSnapPoint) => animateTo(target, { locksDrags: true }),
    dragGesture,
  };
}
