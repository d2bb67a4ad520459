import { useEffect, useRef } from 'react';
import { ScrollView } from 'react-native';
import { BodyBlock } from './BodyBlock';
import { BodyToggle } from './BodyToggle';
import type { ProfileSection } from './profileTexts';
import { useOwnDrags } from './useOwnDrags';

interface ExpandedBodyProps {
  sections: ProfileSection[];
  canScroll: boolean;
  onCollapse: () => void;
}

/** The whole body, which scrolls in what the card has left for it. */
export function ExpandedBody({ sections, canScroll, onCollapse }: ExpandedBodyProps) {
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
      // A body that fits leaves the drag to the card.
      alwaysBounceVertical={false}
      showsVerticalScrollIndicator={false}
      className="flex-1"
    >
      <BodyBlock sections={sections} />
      <BodyToggle isExpanded onPress={onCollapse} />
    </ScrollView>
  );
}
