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
    // When a photo is removed, the key changes, and the pager shows the photo at `startIndex`.
    contentKey: String(count),
    startIndex: current,
    count,
    width,
    onShow,
  });
  // Keep the first value, because a change of `contentOffset` would move the list.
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
