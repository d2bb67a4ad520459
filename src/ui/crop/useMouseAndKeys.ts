import type { RefObject } from 'react';
import type { View } from 'react-native';
import type { Nudge } from './nudge';

/** Phones have fingers. */
export function useMouseAndKeys(_area: RefObject<View | null>, _nudge: Nudge): void {}
