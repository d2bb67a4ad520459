import { useEffect, useRef, type ReactNode } from 'react';
import { ScrollView } from 'react-native';
import { useOwnDrags } from './useOwnDrags';

interface ScrollingPartProps {
  canScroll?: boolean;
  children: ReactNode;
}

/** Part of the card that scrolls in what the card has left for it. */
export function ScrollingPart({ canScroll = true, children }: ScrollingPartProps) {
  const scroller = useRef<ScrollView>(null);
  useOwnDrags(scroller);
  useEffect(() => {
    if (!canScroll) scroller.current?.scrollTo({ y: 0, animated: false });
  }, [canScroll]);
  return (
    <ScrollView
      ref={scroller}
      nestedScrollEnabled
      scrollEnabled={canScroll}
      bounces={canScroll}
      // What fits leaves the drag to the card.
      alwaysBounceVertical={false}
      showsVerticalScrollIndicator={false}
      className="flex-1"
    >
      {children}
    </ScrollView>
  );
}
