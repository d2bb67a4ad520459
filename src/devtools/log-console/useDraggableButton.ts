import { useRef, useState } from 'react';
import {
  useWindowDimensions,
  type GestureResponderEvent,
  type LayoutChangeEvent,
} from 'react-native';
import {
  clampButtonPositionToWindow,
  getDefaultButtonPosition,
  readButtonPosition,
  storeButtonPosition,
  type ButtonPosition,
  type Size,
} from './buttonPosition';

const subtractPositions = (one: ButtonPosition, other: ButtonPosition): ButtonPosition => ({
  x: one.x - other.x,
  y: one.y - other.y,
});

const getFingerPosition = ({ nativeEvent }: GestureResponderEvent): ButtonPosition => ({
  x: nativeEvent.pageX,
  y: nativeEvent.pageY,
});

/**
 * Returns the button's resting position, and a function that changes and stores this position. A
 * drag changes the resting position only when the user drops the button.
 */
function useStoredButtonPosition(button: Size) {
  const { width, height } = useWindowDimensions();
  const windowSize = { width, height };
  const [chosenPosition, setChosenPosition] = useState(readButtonPosition);
  const restPosition = chosenPosition
    ? clampButtonPositionToWindow(chosenPosition, windowSize, button)
    : getDefaultButtonPosition(windowSize, button);

  function setRestPosition(position: ButtonPosition): void {
    const visiblePosition = clampButtonPositionToWindow(position, windowSize, button);
    setChosenPosition(visiblePosition);
    storeButtonPosition(visiblePosition);
  }
  return { restPosition, setRestPosition };
}

/**
 * Makes a button draggable after a long press. Returns props for the button and for `frame`, the
 * view around the button. When a drag starts, the frame takes over the touch: React Native then
 * calls the button's `onPressOut`, but not `onPress`.
 */
export function useDraggableButton(onPress: () => void) {
  const [buttonSize, setButtonSize] = useState<Size>();
  const { restPosition, setRestPosition } = useStoredButtonPosition(
    buttonSize ?? { width: 0, height: 0 },
  );
  /** The position of the button during a drag, which may be outside the window. */
  const [dragPosition, setDragPosition] = useState<ButtonPosition>();
  /** During a drag, the distance between the button's upper left corner and the finger. */
  const fingerOffset = useRef<ButtonPosition>({ x: 0, y: 0 });
  /** Whether the next movement of the finger starts a drag. */
  const canDrag = useRef(false);

  const shownPosition = dragPosition ?? restPosition;

  /** Returns the position that keeps the button under the finger. */
  const followFinger = (event: GestureResponderEvent): ButtonPosition =>
    subtractPositions(getFingerPosition(event), fingerOffset.current);
  const dropAt = (position: ButtonPosition) => {
    setDragPosition(undefined);
    setRestPosition(position);
  };

  return {
    frame: {
      // Hide the button until its size is known, because the position depends on the size.
      style: { left: shownPosition.x, top: shownPosition.y, opacity: buttonSize ? 1 : 0 },
      onLayout({ nativeEvent }: LayoutChangeEvent) {
        const { width, height } = nativeEvent.layout;
        // Each movement causes a layout event. Keep the state if the size is the same.
        setButtonSize((size) =>
          size?.width === width && size.height === height ? size : { width, height },
        );
      },
      onMoveShouldSetResponder: () => canDrag.current,
      onResponderGrant: (event: GestureResponderEvent) => {
        fingerOffset.current = subtractPositions(getFingerPosition(event), shownPosition);
        setDragPosition(shownPosition);
      },
      onResponderTerminationRequest: () => false,
      onResponderMove: (event: GestureResponderEvent) => setDragPosition(followFinger(event)),
      onResponderRelease: (event: GestureResponderEvent) => dropAt(followFinger(event)),
      // This event may lack the finger's position, so leave the button where it is.
      onResponderTerminate: () => dropAt(shownPosition),
    },
    button: {
      onLongPress: () => {
        canDrag.current = true;
      },
      onPressOut: () => {
        canDrag.current = false;
      },
      onPress,
    },
  };
}
