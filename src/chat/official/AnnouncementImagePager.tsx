import { Image } from 'expo-image';
import { useEffect, useEffectEvent, useState } from 'react';
import { FlatList, View, type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';
import { cn } from '@/core/app';
import { isWeb } from '@/platform/device';
import { useColumnWidth } from '@/ui/kit';

const SPACE = 16;
/** Browsers know no intervals: there the pictures themselves say where a swipe ends. */
const STOPS: object = isWeb ? { scrollSnapType: 'x mandatory', scrollPaddingLeft: SPACE } : {};
const STOP: object = isWeb ? { scrollSnapAlign: 'start', scrollSnapStop: 'always' } : {};
/** Below each picture, for its shadow and the dots. */
const FOOT = 20;

interface AnnouncementImagePagerProps {
  urls: string[];
  onIndexChange: (index: number) => void;
}

/** The pictures of an announcement, one beside the other; a swipe moves by one. */
export function AnnouncementImagePager({ urls, onIndexChange }: AnnouncementImagePagerProps) {
  const columnWidth = useColumnWidth();
  const [width, setWidth] = useState(columnWidth);
  const [index, setIndex] = useState(0);
  const side = width - 2 * SPACE;
  const step = side + SPACE;
  const last = urls.length - 1;

  const list = urls.join('\n');
  const [shownList, setShownList] = useState(list);
  if (shownList !== list) {
    setShownList(list);
    setIndex(0);
  }
  const report = useEffectEvent(onIndexChange);
  useEffect(() => report(index), [index]);

  if (urls.length === 0) return null;

  const follow = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
    setIndex(Math.min(last, Math.max(0, Math.round(nativeEvent.contentOffset.x / step))));

  return (
    <View
      onLayout={({ nativeEvent }) => {
        if (nativeEvent.layout.width > 0) setWidth(nativeEvent.layout.width);
      }}
    >
      <FlatList
        key={list}
        horizontal
        style={STOPS}
        nestedScrollEnabled
        data={urls}
        keyExtractor={(url, at) => `${at}-${url}`}
        renderItem={({ item, index: at }) => (
          <View style={[{ width: at === last ? side : step, paddingBottom: FOOT }, STOP]}>
            <Image
              source={item}
              contentFit="cover"
              accessibilityLabel=""
              style={{ width: side, height: side, borderRadius: 24 }}
            />
          </View>
        )}
        getItemLayout={(_, at) => ({
          length: at === last ? side : step,
          offset: SPACE + step * at,
          index: at,
        })}
        contentContainerStyle={{ paddingHorizontal: SPACE }}
        showsHorizontalScrollIndicator={false}
        snapToInterval={step}
        snapToAlignment="start"
        decelerationRate="fast"
        disableIntervalMomentum
        scrollEventThrottle={16}
        onScroll={follow}
        onMomentumScrollEnd={follow}
      />
      {urls.length > 1 ? (
        <View
          className="h-[38px] flex-row items-center justify-center gap-2.5"
          style={{ marginTop: -FOOT }}
        >
          {urls.map((url, at) => (
            <View
              key={`${at}-${url}`}
              className={cn('h-1.5 w-1.5 rounded-full', at === index ? 'bg-primary' : 'bg-text/20')}
            />
          ))}
        </View>
      ) : null}
    </View>
  );
}
