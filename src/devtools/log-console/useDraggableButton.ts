import { useRef, useState } from 'react';
import {
  useWindowDimensions,
  type GestureResponderEvent,
  type LayoutChangeEvent,
} from 'react-native';
import {
  getDefaultButtonPosition,
  moveIntoWindow,
  readButtonPosition,
  storeButtonPosition,
  type ButtonPosition,
  type Size,
} from './buttonPosition';

interface Drag {
  /** The distance between the button's upper left corner and the finger. */
  fingerOffset: ButtonPosition;
  /** The position of the button, which may be outside the window during a drag. */
  position: ButtonPosition;
}

const subtractPositions = (one: ButtonPosition, other: ButtonPosition): ButtonPosition => ({
  x: one.x - other.x,
  y: one.y - other.y,
});

const getFingerPosition = ({ nativeEvent }: GestureResponderEvent): ButtonPosition => ({
  x: nativeEvent.pageX,
  y: nativeEvent.pageY,
});

/** Returns the position at which the button stays below the finger. */
const getDragPosition = (event: GestureResponderEvent, { fingerOffset }: Drag): ButtonPosition =>
  subtractPositions(getFingerPosition(event), fingerOffset);

/**
 * Lets the user drag a button after a long press, and stores the new position. Returns props for
 * the button, and for its frame, the view around the button:
 *
 * 1. A long press on the button allows the drag.
 * 2. When the finger moves, the frame receives the touch events instead of the button, and follows
 *    the finger.
 * 3. When the finger is lifted, the frame stays there. The button is not pressed, because neither
 *    phones nor browsers send a press event after a long press.
 */
export function useDraggableButton(onPress: () => void) {
  const { width, height } = useWindowDimensions();
  const [buttonSize, setButtonSize] = useState<Size>();
  const [chosenPosition, setChosenPosition] = useState(readButtonPosition);
  const [drag, setDrag] = useState<Drag>();
  /**
   * Whether moving the finger starts a drag. True from a long press until `onPressOut`, which is
   * called when the drag begins or the finger is lifted.
   */
  const canDrag = useRef(false);

  const window = { width, height };
  const size = buttonSize ?? { width: 0, height: 0 };
  const restPosition = chosenPosition
    ? moveIntoWindow(chosenPosition, window, size)
    : getDefaultButtonPosition(window, size);
  const position = drag?.position ?? restPosition;

  const dropAt = (dropPosition: ButtonPosition) => {
    const visiblePosition = moveIntoWindow(dropPosition, window, size);
    setDrag(undefined);
    setChosenPosition(visiblePosition);
    storeButtonPosition(visiblePosition);
  };

  return {
    frame: {
      // Hide the button until its size is known, because the position depends on the size.
      style: { left: position.x, top: position.y, opacity: buttonSize ? 1 : 0 },
      onLayout: ({ nativeEvent }: LayoutChangeEvent) => setButtonSize(nativeEvent.layout),
      onMoveShouldSetResponder: () => canDrag.current,
      onResponderGrant: (event: GestureResponderEvent) =>
        setDrag({ fingerOffset: subtractPositions(getFingerPosition(event), position), position }),
      onResponderTerminationRequest: () => false,
      onResponderMove: (event: GestureResponderEvent) => {
        if (drag) setDrag({ ...drag, position: getDragPosition(event, drag) });
      },
      onResponderRelease: (event: GestureResponderEvent) =>
        dropAt(drag ? getDragPosition(event, drag) : position),
      // The event may have no coordinates, so use the last position of the drag.
      onResponderTerminate: () => dropAt(position),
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
