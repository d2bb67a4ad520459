import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Phones move their reading focus into a modal view by themselves. */
export function useFocusScope(_scope: RefObject<View | null>) {}
