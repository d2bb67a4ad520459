import { useRef, useState } from 'react';
import {
  useWindowDimensions,
  type GestureResponderEvent,
  type LayoutChangeEvent,
} from 'react-native';
import {
  getDefaultPosition,
  keepInWindow,
  readButtonPosition,
  storeButtonPosition,
  type Position,
  type Size,
} from './buttonPosition';

/**
 * Lets the user drag a button after a long press, and stores its position. Returns the props for
 * the button and for the view around it.
 */
export function useDraggableButton(onPress: () => void) {
  const { width, height } = useWindowDimensions();
  const [buttonSize, setButtonSize] = useState<Size>();
  const [chosenPosition, setChosenPosition] = useState(readButtonPosition);
  /** The position during a drag. May be outside of the window. */
  const [dragPosition, setDragPosition] = useState<Position>();
  const canDrag = useRef(false);
  /** A long press is followed by a press event. Whether to ignore that event. */
  const ignoresNextPress = useRef(false);
  /** The distance between the button's upper left corner and the finger. */
  const fingerOffset = useRef<Position>({ x: 0, y: 0 });

  const window = { width, height };
  const size = buttonSize ?? { width: 0, height: 0 };
  const restPosition = chosenPosition
    ? keepInWindow(chosenPosition, window, size)
    : getDefaultPosition(window, size);
  const position = dragPosition ?? restPosition;

  const getDragPosition = ({ nativeEvent }: GestureResponderEvent): Position => ({
    x: nativeEvent.pageX - fingerOffset.current.x,
    y: nativeEvent.pageY - fingerOffset.current.y,
  });
  const dropAt = (dropPosition: Position) => {
    const visiblePosition = keepInWindow(dropPosition, window, size);
    setDragPosition(undefined);
    setChosenPosition(visiblePosition);
    storeButtonPosition(visiblePosition);
  };

  return {
    frame: {
      // The position depends on the button's size, so hide the button until the size is known.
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
      // This event may have no coordinates, so drop the button at its last position.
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
