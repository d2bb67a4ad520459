import { Image } from 'expo-image';
import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useAppWidth } from '@/ui/kit';
import { createLoopingPages, getPageOfImage } from '../../profile/carousel/loopingPages';
import { PagingArrows } from '../../profile/carousel/PagingArrows';
import { useLoopingPager } from '../../profile/carousel/useLoopingPager';

interface PhotoPagerProps {
  uris: string[];
  /** The index in `uris` of the photo to show. */
  current: number;
  onShow: (index: number) => void;
}

/**
 * The photos as a looping carousel. The user swipes to another photo, or the parent changes
 * `current`.
 */
export function PhotoPager({ uris, current, onShow }: PhotoPagerProps) {
  const width = useAppWidth();
  const count = uris.length;
  const { scrollToImage, step, scrollerProps } = useLoopingPager({
    // This key changes when a photo is removed. The pager then moves to the photo at `startIndex`.
    contentKey: String(count),
    startIndex: current,
    count,
    width,
    onShow,
  });
  // Calculate the first scroll position only once. If `contentOffset` changed later, the list would
  // jump.
  const [initialOffset] = useState({ x: getPageOfImage(current, count) * width, y: 0 });

  // Scroll to the photo that the parent has selected. If the user has swiped to this photo, it is
  // already visible, so nothing scrolls.
  useEffect(() => {
    scrollToImage(current);
  }, [current, scrollToImage]);

  return (
    <View className="flex-1 bg-black">
      <ScrollView
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        contentOffset={initialOffset}
        className="flex-1"
        {...scrollerProps}
      >
        {createLoopingPages(uris).map(({ key, uri }) => (
          <Image
            key={key}
            source={uri}
            recyclingKey={uri}
            style={{ width, height: '100%' }}
            contentFit="cover"
            cachePolicy="memory-disk"
            accessibilityLabel=""
          />
        ))}
      </ScrollView>
      {count > 1 ? <PagingArrows onStep={step} /> : null}
    </View>
  );
}
