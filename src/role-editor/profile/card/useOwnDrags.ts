import type { RefObject } from 'react';
import type { ScrollView } from 'react-native';

/** On phones a view that scrolls takes the finger from the card by itself. */
export function useOwnDrags(_scroller: RefObject<ScrollView | null>): void {}
