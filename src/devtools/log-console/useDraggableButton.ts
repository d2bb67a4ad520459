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

/**
 * Lets the user drag a button after a long press, and stores the new position. Returns props for
 * the button and for the view around the button.
 */
export function useDraggableButton(onPress: () => void) {
  const { width, height } = useWindowDimensions();
  const [buttonSize, setButtonSize] = useState<Size>();
  const [chosenPosition, setChosenPosition] = useState(readButtonPosition);
  /** The position during a drag, which may be outside the window. */
  const [dragPosition, setDragPosition] = useState<ButtonPosition>();
  const canDrag = useRef(false);
  /** Whether to ignore the next press event, because it belongs to a long press. */
  const ignoresNextPress = useRef(false);
  /** The distance between the button's upper left corner and the finger. */
  const fingerOffset = useRef<ButtonPosition>({ x: 0, y: 0 });

  const window = { width, height };
  const size = buttonSize ?? { width: 0, height: 0 };
  const restPosition = chosenPosition
    ? moveIntoWindow(chosenPosition, window, size)
    : getDefaultButtonPosition(window, size);
  const position = dragPosition ?? restPosition;

  const getDragPosition = ({ nativeEvent }: GestureResponderEvent): ButtonPosition => ({
    x: nativeEvent.pageX - fingerOffset.current.x,
    y: nativeEvent.pageY - fingerOffset.current.y,
  });
  const dropAt = (dropPosition: ButtonPosition) => {
    const visiblePosition = moveIntoWindow(dropPosition, window, size);
    setDragPosition(undefined);
    setChosenPosition(visiblePosition);
    storeButtonPosition(visiblePosition);
  };

  return {
    frame: {
      // Hide the button until its size is known, because the position depends on the size.
      style: { left: position.x, top: position.y, opacity: buttonSize ? 1 : 0 },
      onLayout: ({ nativeEvent }: LayoutChangeEvent) => setButtonSize(nativeEvent.layout),
      onMoveShouldSetResponder: () => canDrag.current,
      onResponderGrant: ({ nativeEvent }: GestureResponderEvent) => {
        fingerOffset.current = {
          x: nativeEvent.pageX - position.x,
          y: nativeEvent.pageY - position.y,
        };
      },
      onResponderTerminationRequest: () => false,
      onResponderMove: (event: GestureResponderEvent) => setDragPosition(getDragPosition(event)),
      onResponderRelease: (event: GestureResponderEvent) => dropAt(getDragPosition(event)),
      // The event may have no coordinates, so use the last position of the drag.
      onResponderTerminate: () => dropAt(position),
    },
    button: {
      onLongPress: () => {
        canDrag.current = true;
        ignoresNextPress.current = true;
      },
      onPressOut: () => {
        canDrag.current = false;
      },
      onPress: () => {
        if (!ignoresNextPress.current) onPress();
        ignoresNextPress.current = false;
      },
    },
  };
}
