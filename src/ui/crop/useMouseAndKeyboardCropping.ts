import type { RefObject } from 'react';
import type { View } from 'react-native';
import type { ImageMove } from './cropPosition';

/** Does nothing on phones, where gestures move and zoom the image. */
export function useMouseAndKeyboardCropping(
  _area: RefObject<View | null>,
  _moveImage: (move: ImageMove) => void,
): void {}
