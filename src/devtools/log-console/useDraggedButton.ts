import { useRef, useState } from 'react';
import {
  useWindowDimensions,
  type GestureResponderEvent,
  type LayoutChangeEvent,
} from 'react-native';
import { clampPlace, getCorner, readPlace, storePlace, type Place, type Size } from './buttonPlace';

/** A button that a long press makes loose. It stays where it is dropped, also after a restart. */
export function useDraggedButton(onPress: () => void) {
  const { width, height } = useWindowDimensions();
  const [size, setSize] = useState<Size>();
  const [restingPlace, setRestingPlace] = useState(readPlace);
  /** Follows the finger, also beyond the edge. */
  const [dragged, setDragged] = useState<Place>();
  const isLoose = useRef(false);
  const ignoresPress = useRef(false);
  /** Where the finger took hold of the button. */
  const hold = useRef<Place>({ x: 0, y: 0 });

  const window = { width, height };
  const button = size ?? { width: 0, height: 0 };
  const rest = restingPlace ? clampPlace(restingPlace, window, button) : getCorner(window, button);
  const place = dragged ?? rest;
  const follow = ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent): Place => ({
    x: pageX - hold.current.x,
    y: pageY - hold.current.y,
  });
  const drop = (at: Place) => {
    const dropped = clampPlace(at, window, button);
    setDragged(undefined);
    setRestingPlace(dropped);
    storePlace(dropped);
  };

  return {
    frame: {
      // Nobody sees it jump to its place.
      style: { left: place.x, top: place.y, opacity: size ? 1 : 0 },
      onLayout: ({ nativeEvent }: LayoutChangeEvent) => setSize(nativeEvent.layout),
      onMoveShouldSetResponder: () => isLoose.current,
      onResponderGrant: ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => {
        hold.current = { x: pageX - place.x, y: pageY - place.y };
      },
      onResponderTerminationRequest: () => false,
      onResponderMove: (event: GestureResponderEvent) => setDragged(follow(event)),
      onResponderRelease: (event: GestureResponderEvent) => drop(follow(event)),
      // What takes the finger away may not say where it was.
      onResponderTerminate: () => drop(place),
    },
    button: {
      onLongPress: () => {
        isLoose.current = true;
        ignoresPress.current = true;
      },
      onPressOut: () => {
        isLoose.current = false;
      },
      onPress: () => {
        if (!ignoresPress.current) onPress();
        ignoresPress.current = false;
      },
    },
  };
}
