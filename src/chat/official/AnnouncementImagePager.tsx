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
/** The height of the area below the images, which contains the page dots. */
const BOTTOM_PADDING = 20;

interface AnnouncementImagePagerProps {
  urls: string[];
  onIndexChange: (index: number) => void;
}

/**
 * The images of an announcement in a horizontal list. Each swipe moves to the next or previous
 * image.
 */
export function AnnouncementImagePager({ urls, onIndexChange }: AnnouncementImagePagerProps) {
  const columnWidth = useAppWidth();
  const [width, setWidth] = useState(columnWidth);
  const [index, setIndex] = useState(0);
  const imageSize = width - 2 * GAP;
  const step = imageSize + GAP;
  const lastIndex = urls.length - 1;

  // Remount the list when the images change, so that it starts at the first image again.
  const listKey = urls.join('\n');
  const [shownListKey, setShownListKey] = useState(listKey);
  if (shownListKey !== listKey) {
    setShownListKey(listKey);
    setIndex(0);
  }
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
        key={listKey}
        horizontal
        style={WEB_LIST_STYLE}
        nestedScrollEnabled
        data={urls}
        keyExtractor={(url, imageIndex) => `${imageIndex}-${url}`}
        renderItem={({ item, index: imageIndex }) => (
          <View
            style={[
              { width: imageIndex === lastIndex ? imageSize : step, paddingBottom: BOTTOM_PADDING },
              WEB_IMAGE_STYLE,
            ]}
          >
            <Image
              source={item}
              contentFit="cover"
              accessibilityLabel=""
              style={{ width: imageSize, height: imageSize, borderRadius: 24 }}
            />
          </View>
        )}
        getItemLayout={(_, imageIndex) => ({
          length: imageIndex === lastIndex ? imageSize : step,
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
        <View
          className="h-[38px] flex-row items-center justify-center gap-2.5"
          style={{ marginTop: -BOTTOM_PADDING }}
        >
          {urls.map((url, imageIndex) => (
            <View
              key={`${imageIndex}-${url}`}
              className={cn(
                'h-1.5 w-1.5 rounded-full',
                imageIndex === index ? 'bg-primary' : 'bg-text/20',
              )}
            />
          ))}
        </View>
      ) : null}
    </View>
  );
}
