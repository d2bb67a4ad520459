import type { RefObject } from 'react';
import type { ScrollView } from 'react-native';

/** Does nothing on phones, where dragging a nested scroll view does not move the card. */
export function useStopDragPropagation(_scroller: RefObject<ScrollView | null>): void {}
