import { Image } from 'expo-image';
import { useEffect, useEffectEvent, useState } from 'react';
import { FlatList, View, type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';
import { cn } from '@/core/app';
import { isWeb } from '@/platform/device';
import { useAppWidth } from '@/ui/kit';

const GAP = 16;
/** Browsers ignore `snapToInterval`, so use CSS to make each swipe stop at an image. */
const WEB_LIST_STYLE: object = isWeb
  ? { scrollSnapType: 'x mandatory', scrollPaddingLeft: GAP }
  : {};
const WEB_IMAGE_STYLE: object = isWeb ? { scrollSnapAlign: 'start', scrollSnapStop: 'always' } : {};
/** The space below the images, which contains the dots. */
const BOTTOM_PADDING = 20;

interface AnnouncementImagePagerProps {
  urls: string[];
  onIndexChange: (index: number) => void;
}

/** A horizontal list of an announcement's images. Each swipe moves by one image. */
export function AnnouncementImagePager({ urls, onIndexChange }: AnnouncementImagePagerProps) {
  const columnWidth = useAppWidth();
  const [width, setWidth] = useState(columnWidth);
  const [index, setIndex] = useState(0);
  const imageSize = width - 2 * GAP;
  const step = imageSize + GAP;
  const lastIndex = urls.length - 1;

  // If the images change, this key remounts the list, which then starts at its first image.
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
