import { Image } from 'expo-image';
import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { useAppWidth, useScrollEnd } from '@/ui/kit';
import {
  createLoopingPages,
  getImageOnPage,
  getPageOfImage,
} from '../../profile/carousel/loopingPages';
import { PagingArrows } from '../../profile/carousel/PagingArrows';

interface PhotoPagerProps {
  uris: string[];
  current: number;
  onShow: (index: number) => void;
}

/**
 * The photos as a looping carousel. The user swipes to another photo, or the parent changes
 * `current`. For the loop, the first page is a copy of the last photo, and the last page is a copy
 * of the first photo.
 */
export function PhotoPager({ uris, current, onShow }: PhotoPagerProps) {
  const scroller = useRef<ScrollView>(null);
  const width = useAppWidth();
  const hasReducedMotion = useReducedMotion();
  const count = uris.length;
  const currentPage = getPageOfImage(current, count);
  const [initialOffset] = useState({ x: currentPage * width, y: 0 });
  /** The index of the visible page. The page may be a copy of a photo. */
  const page = useRef(currentPage);

  const goToPage = useCallback(
    (nextPage: number, animated: boolean) => {
      page.current = nextPage;
      scroller.current?.scrollTo({ x: nextPage * width, animated });
    },
    [width],
  );

  const showCurrentPhoto = useEffectEvent(() => goToPage(currentPage, false));
  // If a photo was removed or the width has changed, show the same photo again, without an
  // animation.
  useLayoutEffect(() => {
    showCurrentPhoto();
    // Phones ignore the first call, because the new pages are not laid out yet. So repeat the call
    // in the next frame.
    const frame = requestAnimationFrame(() => showCurrentPhoto());
    return () => cancelAnimationFrame(frame);
  }, [count, width]);
  // Scroll if the parent has chosen another photo. After a swipe, the chosen photo is already
  // visible.
  useEffect(() => {
    if (getImageOnPage(page.current, count) !== current) goToPage(currentPage, !hasReducedMotion);
  }, [count, current, currentPage, goToPage, hasReducedMotion]);

  const scrollHandlers = useScrollEnd(({ x }) => {
    const settledPage = Math.round(x / width);
    const photo = getImageOnPage(settledPage, count);
    page.current = settledPage;
    onShow(photo);
    // If the visible page is a copy, jump to the original photo, which looks the same. The user can
    // then continue to swipe.
    if (settledPage !== getPageOfImage(photo, count)) goToPage(getPageOfImage(photo, count), false);
  });

  /** Shows the next (1) or previous (-1) photo, for mouse and keyboard. */
  const step = (direction: 1 | -1) => {
    const originalPage = getPageOfImage(getImageOnPage(page.current, count), count);
    if (originalPage !== page.current) goToPage(originalPage, false);
    goToPage(originalPage + direction, !hasReducedMotion);
    onShow(getImageOnPage(originalPage + direction, count));
  };

  return (
    <View className="flex-1 bg-black">
      <ScrollView
        ref={scroller}
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        contentOffset={initialOffset}
        className="flex-1"
        {...scrollHandlers}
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
