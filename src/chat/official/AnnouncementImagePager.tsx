import { Image } from 'expo-image';
import { useEffect, useEffectEvent, useState } from 'react';
import { FlatList, View, type NativeScrollEvent, type NativeSyntheticEvent } from 'react-native';
import { cn } from '@/core/app';
import { useColumnWidth } from '@/ui/kit';

const SPACE = 16;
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

  const show = (next: number) => {
    if (next === index) return;
    setIndex(next);
    onIndexChange(next);
  };
  const list = urls.join('\n');
  const startAnew = useEffectEvent(() => show(0));
  useEffect(() => startAnew(), [list]);

  if (urls.length === 0) return null;

  const follow = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
    show(Math.min(last, Math.max(0, Math.round(nativeEvent.contentOffset.x / step))));

  return (
    <View
      onLayout={({ nativeEvent }) => {
        if (nativeEvent.layout.width > 0) setWidth(nativeEvent.layout.width);
      }}
    >
      <FlatList
        key={list}
        horizontal
        nestedScrollEnabled
        data={urls}
        keyExtractor={(url, at) => `${at}-${url}`}
        renderItem={({ item, index: at }) => (
          <View style={{ width: at === last ? side : step, paddingBottom: FOOT }}>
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
