import type { RefObject } from 'react';
import type { View } from 'react-native';
import type { Nudge } from './nudge';

/** Does nothing on phones, where gestures move and zoom the image. */
export function useMouseAndKeys(_area: RefObject<View | null>, _moveImage: Nudge): void {}
