import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Does nothing on phones, where screen readers move to a modal by themselves. */
export function useFocusTrapInBrowsers(_scope: RefObject<View | null>) {}
