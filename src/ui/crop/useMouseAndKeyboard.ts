import type { RefObject } from 'react';
import type { View } from 'react-native';
import type { MoveImage } from './moveImage';

/** Does nothing on phones, where gestures move and zoom the image. */
export function useMouseAndKeyboard(_area: RefObject<View | null>, _moveImage: MoveImage): void {}
