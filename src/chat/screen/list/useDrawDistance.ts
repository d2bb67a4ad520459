import { useState } from 'react';
import { useWindowDimensions } from 'react-native';

/** In heights of the screen. */
const OUT_OF_SIGHT = 1.5;
/**
 * The list takes rows that it has not measured for 200 points high. Most are less than half of
 * that, so it has to look this far for a screen full of them.
 */
const FOR_A_SCREEN = 0.75;

/**
 * How far beyond the rows in view the list draws. It begins with its last row. Left alone it would
 * guess at the others in view a few at a time, and lay out the chat anew for each guess, so it is
 * told to draw a screen full of them at once. The rows out of sight follow those that the eye waits
 * for: once `isPainted`.
 */
export function useDrawDistance(isPainted: boolean) {
  const { height } = useWindowDimensions();
  const [hasBegun, setHasBegun] = useState(false);
  const distance = hasBegun ? 0 : FOR_A_SCREEN;
  return {
    drawDistance: height * (isPainted ? OUT_OF_SIGHT : distance),
    onCommitLayoutEffect: hasBegun ? undefined : () => setHasBegun(true),
  };
}
