import { useAnimatedStyle, type SharedValue } from 'react-native-reanimated';
import { createBackgroundImageGesture, detailProgress, type CardSnapHeights } from './gestures';
import { useCardPosition } from './useCardPosition';

/** Styles that follow the height of the card while the card moves. */
function useCardStyles(height: SharedValue<number>, { collapsed, bar }: CardSnapHeights) {
  const heightStyle = useAnimatedStyle(() => ({ height: height.get() }));
  /** Fades out the card's content while the card shrinks to a narrow bar. */
  const cardStyle = useAnimatedStyle(() => ({
    opacity: detailProgress(height.get(), collapsed, bar),
  }));
  /** Fades in the bar's content while the card shrinks to a narrow bar. */
  const barStyle = useAnimatedStyle(() => ({
    opacity: 1 - detailProgress(height.get(), collapsed, bar),
  }));
  return { heightStyle, cardStyle, barStyle };
}

interface ProfileCardMotionOptions {
  snapHeights: CardSnapHeights;
  showFirstImage: () => void;
}

/**
 * Lets the user move a profile's card by dragging it, by swiping over the images behind it, or with
 * a button. When the card is only a bar, the user can look at the images, beginning with the first.
 */
export function useProfileCardMotion({ snapHeights, showFirstImage }: ProfileCardMotionOptions) {
  const { position, height, moveTo, dragGesture } = useCardPosition({
    snapHeights,
    onMoveFromOrToBar: showFirstImage,
  });
  const { snapPoint, isMoving, showsWholeText } = position;
  const styles = useCardStyles(height, snapHeights);

  /** Shows only the small bar, so that the user can swipe through the images. */
  const enterImmersive = () => moveTo('bar');
  /** Shows the profile card again after `enterImmersive`. The card is then collapsed. */
  const enterDetail = () => moveTo('collapsed');
  const changeExpanded = (isExpanded: boolean) => {
    if (!isExpanded) moveTo('collapsed');
    else if (snapHeights.canExpand) moveTo('expanded');
  };

  return {
    /**
     * Whether the small bar is shown instead of the card, so that the user can swipe through the
     * images.
     */
    isImmersive: snapPoint === 'bar',
    showsWholeText,
    canScrollBody: showsWholeText && !isMoving,
    changeExpanded,
    enterImmersive,
    enterDetail,
    cardDrag: dragGesture,
    backgroundGesture: createBackgroundImageGesture({
      onPress: enterImmersive,
      onSwipeUp: () => changeExpanded(true),
      onSwipeDown: () => moveTo(snapPoint === 'expanded' ? 'collapsed' : 'bar'),
    }),
    ...styles,
  };
}
