import { Image } from 'expo-image';
import { ScrollView, View } from 'react-native';
import { useAppWidth } from '@/ui/kit';
import { createLoopingPages } from '../../profile/carousel/loopingPages';
import { PagingArrows } from '../../profile/carousel/PagingArrows';
import { useLoopingPager } from '../../profile/carousel/useLoopingPager';

interface PhotoPagerProps {
  uris: string[];
  /** The index in `uris` of the photo to show. */
  current: number;
  /** Called when the user has moved to another photo. */
  onShow: (index: number) => void;
}

/** The photos as a looping carousel, which the user swipes. */
export function PhotoPager({ uris, current, onShow }: PhotoPagerProps) {
  const width = useAppWidth();
  const { step, scrollViewProps } = useLoopingPager({
    images: uris,
    width,
    index: current,
    onShow,
  });

  return (
    <View className="flex-1 bg-black">
      <ScrollView
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        className="flex-1"
        {...scrollViewProps}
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
      {uris.length > 1 ? <PagingArrows onStep={step} /> : null}
    </View>
  );
}
