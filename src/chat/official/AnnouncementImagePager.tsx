import { Image } from 'expo-image';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { FlatList, View, type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';
import { cn } from '@/core/app';
import { isWeb } from '@/platform/device';
import { useAppWidth } from '@/ui/kit';

/** The space between the images, and at both ends of the list. */
const GAP = 16;
/** CSS that makes each swipe end exactly at an image, because browsers ignore `snapToInterval`. */
const WEB_LIST_STYLE: object = isWeb
  ? { scrollSnapType: 'x mandatory', scrollPaddingLeft: GAP }
  : {};
const WEB_IMAGE_STYLE: object = isWeb ? { scrollSnapAlign: 'start', scrollSnapStop: 'always' } : {};

interface AnnouncementImagePagerProps {
  urls: string[];
  /** Called on mount and during swipes, with the index of the image that is mostly visible. */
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
  /** The distance that the list scrolls from one image to the next. */
  const step = imageSize + GAP;

  // Report the index in an effect, not when the user swipes. This also reports the first image,
  // which is visible before any swipe.
  const reportIndex = useEffectEvent(onIndexChange);
  useEffect(() => {
    reportIndex(index);
  }, [index]);

  // If the width changes, for example because the device was rotated, keep the same image in view.
  const list = useRef<FlatList<string>>(null);
  const scrollToVisibleImage = useEffectEvent(() =>
    list.current?.scrollToOffset({ offset: index * step, animated: false }),
  );
  useEffect(() => {
    scrollToVisibleImage();
  }, [step]);

  if (urls.length === 0) return null;

  const updateIndex = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
    setIndex(
      Math.min(urls.length - 1, Math.max(0, Math.round(nativeEvent.contentOffset.x / step))),
    );

  return (
    <View
      onLayout={({ nativeEvent }) => {
        if (nativeEvent.layout.width > 0) setWidth(nativeEvent.layout.width);
      }}
    >
      <FlatList
        ref={list}
        horizontal
        style={WEB_LIST_STYLE}
        nestedScrollEnabled
        data={urls}
        keyExtractor={(url, imageIndex) => `${imageIndex}-${url}`}
        renderItem={({ item }) => (
          <View style={WEB_IMAGE_STYLE}>
            <Image
              source={item}
              contentFit="cover"
              accessibilityLabel=""
              style={{ width: imageSize, height: imageSize, borderRadius: 24 }}
            />
          </View>
        )}
        getItemLayout={(_, imageIndex) => ({
          length: imageSize,
          offset: GAP + step * imageIndex,
          index: imageIndex,
        })}
        contentContainerStyle={{ paddingHorizontal: GAP, gap: GAP }}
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
