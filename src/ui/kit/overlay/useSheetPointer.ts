import type { RefObject } from 'react';
import type { View } from 'react-native';

/** On phones the gestures settle among themselves who gets a touch. */
export function useSheetPointer(_sheet: RefObject<View | null>) {}
