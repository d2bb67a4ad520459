import type { RefObject } from 'react';
import type { ScrollView } from 'react-native';

/** Does nothing on phones, where a nested scroll view takes the drag from the card by itself. */
export function useStopDragPropagation(_scroller: RefObject<ScrollView | null>): void {}
