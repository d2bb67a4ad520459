import { useEffect, useRef, type ReactNode } from 'react';
import { ScrollView } from 'react-native';
import { useStopDragPropagation } from './useStopDragPropagation';

interface ScrollableContentProps {
  canScroll?: boolean;
  children: ReactNode;
}

/** A part of the card that scrolls if its content does not fit. */
export function ScrollableContent({ canScroll = true, children }: ScrollableContentProps) {
  const scroller = useRef<ScrollView>(null);
  useStopDragPropagation(scroller);
  useEffect(() => {
    if (!canScroll) scroller.current?.scrollTo({ y: 0, animated: false });
  }, [canScroll]);
  return (
    <ScrollView
      ref={scroller}
      nestedScrollEnabled
      scrollEnabled={canScroll}
      bounces={canScroll}
      // If the content fits, a drag must move the whole card instead of bouncing the content.
      alwaysBounceVertical={false}
      showsVerticalScrollIndicator={false}
      className="flex-1"
    >
      {children}
    </ScrollView>
  );
}
