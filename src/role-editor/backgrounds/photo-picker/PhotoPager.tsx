import { Image } from 'expo-image';
import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { useColumnWidth, useScrollRest } from '@/ui/kit';
import { pageOf, pictureOn, toPages } from '../../profile/carousel/pages';
import { PagingArrows } from '../../profile/carousel/PagingArrows';

interface PhotoPagerProps {
  uris: string[];
  current: number;
  onShow: (index: number) => void;
}

/** The photos in full width, one a page, going round. */
export function PhotoPager({ uris, current, onShow }: PhotoPagerProps) {
  const scroller = useRef<ScrollView>(null);
  const width = useColumnWidth();
  const isStill = useReducedMotion();
  const count = uris.length;
  const currentPage = pageOf(current, count);
  const [openedAt] = useState({ x: currentPage * width, y: 0 });
  const page = useRef(currentPage);

  const goTo = useCallback(
    (next: number, animated: boolean) => {
      page.current = next;
      scroller.current?.scrollTo({ x: next * width, animated });
    },
    [width],
  );

  const latestPage = useRef(currentPage);
  useLayoutEffect(() => {
    latestPage.current = currentPage;
  });
  // Other pages than before stand at once where the photo is now.
  useLayoutEffect(() => {
    goTo(latestPage.current, false);
    // Phones lay out new pages first.
    const frame = requestAnimationFrame(() => goTo(latestPage.current, false));
    return () => cancelAnimationFrame(frame);
  }, [count, goTo]);
  useEffect(() => {
    if (pictureOn(page.current, count) !== current) goTo(currentPage, !isStill);
  }, [count, current, currentPage, goTo, isStill]);

  const rest = useScrollRest(({ x }) => {
    const settled = Math.round(x / width);
    const photo = pictureOn(settled, count);
    page.current = settled;
    onShow(photo);
    // From a copy it goes on, unseen, at the photo itself.
    if (settled !== pageOf(photo, count)) goTo(pageOf(photo, count), false);
  });

  const step = (by: 1 | -1) => {
    const here = pageOf(pictureOn(page.current, count), count);
    if (here !== page.current) goTo(here, false);
    goTo(here + by, !isStill);
    onShow(pictureOn(here + by, count));
  };

  return (
    <View className="flex-1 bg-black">
      <ScrollView
        ref={scroller}
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        contentOffset={openedAt}
        className="flex-1"
        {...rest}
      >
        {toPages(uris).map(({ key, uri }) => (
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
