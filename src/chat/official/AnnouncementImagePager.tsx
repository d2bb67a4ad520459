import { Image } from 'expo-image';
import { useEffect, useEffectEvent, useState } from 'react';
import { FlatList, View, type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';
import { cn } from '@/core/app';
import { isWeb } from '@/platform/device';
import { useAppWidth } from '@/ui/kit';

const GAP = 16;
/** Use CSS to stop each swipe at an image, because browsers ignore `snapToInterval`. */
const WEB_LIST_STYLE: object = isWeb
  ? { scrollSnapType: 'x mandatory', scrollPaddingLeft: GAP }
  : {};
const WEB_IMAGE_STYLE: object = isWeb ? { scrollSnapAlign: 'start', scrollSnapStop: 'always' } : {};

interface AnnouncementImagePagerProps {
  urls: string[];
  /** Called with the index of the visible image: at first, and after each swipe. */
  onIndexChange: (index: number) => void;
}

/**
 * The images of an announcement in a horizontal list. Each swipe moves to the next or previous
 * image.
 */
export const AnnouncementImagePager = (props: AnnouncementImagePagerProps) => (
  // The key mounts a new list when the images change, so that it starts at the first image again.
  <ImagePager key={props.urls.join('\n')} {...props} />
);

function ImagePager({ urls, onIndexChange }: AnnouncementImagePagerProps) {
  const appWidth = useAppWidth();
  const [width, setWidth] = useState(appWidth);
  const [index, setIndex] = useState(0);
  const imageSize = width - 2 * GAP;
  const step = imageSize + GAP;
  const lastIndex = urls.length - 1;
  /** Returns the width of an image with the gap after it. No gap follows the last image. */
  const getCellWidth = (imageIndex: number) => (imageIndex === lastIndex ? imageSize : step);

  // Report the index in an effect, not when the user swipes. This also reports the first image,
  // which is visible before any swipe.
  const reportIndex = useEffectEvent(onIndexChange);
  useEffect(() => {
    reportIndex(index);
  }, [index]);

  if (urls.length === 0) return null;

  const updateIndex = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
    setIndex(Math.min(lastIndex, Math.max(0, Math.round(nativeEvent.contentOffset.x / step))));

  return (
    <View
      onLayout={({ nativeEvent }) => {
        if (nativeEvent.layout.width > 0) setWidth(nativeEvent.layout.width);
      }}
    >
      <FlatList
        horizontal
        style={WEB_LIST_STYLE}
        nestedScrollEnabled
        data={urls}
        keyExtractor={(url, imageIndex) => `${imageIndex}-${url}`}
        renderItem={({ item, index: imageIndex }) => (
          <View style={[{ width: getCellWidth(imageIndex) }, WEB_IMAGE_STYLE]}>
            <Image
              source={item}
              contentFit="cover"
              accessibilityLabel=""
              style={{ width: imageSize, height: imageSize, borderRadius: 24 }}
            />
          </View>
        )}
        getItemLayout={(_, imageIndex) => ({
          length: getCellWidth(imageIndex),
          offset: GAP + step * imageIndex,
          index: imageIndex,
        })}
        contentContainerStyle={{ paddingHorizontal: GAP }}
        showsHorizontalScrollIndicator={false}
        snapToInterval={step}
        snapToAlignment="start"
        decelerationRate="fast"
        disableIntervalMomentum
        scrollEventThrottle={16}
        onScroll={updateIndex}
        onMomentumScrollEnd={updateIndex}
      />
      {urls.length > 1 ? (
        <PageDots count={urls.length} activeIndex={index} />
      ) : (
        <View className="h-5" />
      )}
    </View>
  );
}

const PageDots = ({ count, activeIndex }: { count: number; activeIndex: number }) => (
  <View className="h-[38px] flex-row items-center justify-center gap-2.5">
    {Array.from({ length: count }, (_, index) => (
      <View
        key={index}
        className={cn(
          'h-1.5 w-1.5 rounded-full',
          index === activeIndex ? 'bg-primary' : 'bg-text/20',
        )}
      />
    ))}
  </View>
);
