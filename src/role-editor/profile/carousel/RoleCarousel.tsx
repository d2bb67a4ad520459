import { Image } from 'expo-image';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector, type PanGesture } from 'react-native-gesture-handler';
import { resolveImageUri } from '@/core/media';
import { isWeb } from '@/platform/device';
import { Picture } from '@/ui/kit';
import { createLoopingPages } from './loopingPages';
import { PagingArrows } from './PagingArrows';
import type { CarouselState } from './useCarousel';
import { useLoopingPager } from './useLoopingPager';

const appIcon = require('../../../../assets/images/icon.png') as number;

interface RoleCarouselProps {
  images: string[];
  width: number;
  height: number;
  carousel: CarouselState;
  /** Whether the user can move to other images. */
  canSwipe: boolean;
  /**
   * Detects a swipe up, which opens the role's details. Does not block horizontal swipes between
   * the images.
   */
  swipeUpGesture: PanGesture;
}

/** A role's images as a looping carousel, or the app's icon if there are none. */
export function RoleCarousel(props: RoleCarouselProps) {
  if (props.images.length > 0) return <LoopingImages {...props} />;
  return (
    <View pointerEvents="none" style={StyleSheet.absoluteFill}>
      <Image source={appIcon} style={styles.whole} contentFit="cover" accessibilityLabel="" />
    </View>
  );
}

function LoopingImages({
  images,
  width,
  height,
  carousel,
  canSwipe,
  swipeUpGesture,
}: RoleCarouselProps) {
  const { step, scrollViewProps } = useLoopingPager({
    images,
    width,
    index: carousel.activeIndex,
    restartCount: carousel.restartCount,
    onShow: carousel.setActiveIndex,
  });
  // Only phones need `Gesture.Native` for horizontal scrolling. In browsers, `touchAction` allows
  // it.
  const gesture = isWeb ? swipeUpGesture : Gesture.Simultaneous(swipeUpGesture, Gesture.Native());
  return (
    <>
      <GestureDetector gesture={gesture} touchAction="pan-x">
        <ScrollView
          {...scrollViewProps}
          horizontal
          pagingEnabled
          nestedScrollEnabled
          scrollEnabled={canSwipe}
          showsHorizontalScrollIndicator={false}
          style={StyleSheet.absoluteFill}
        >
          {createLoopingPages(images).map(({ key, uri }) => (
            <Picture
              showsErrorText
              key={key}
              source={resolveImageUri(uri)}
              style={{ width, height }}
              // When a wide screen crops the image, keep the upper part, where faces are.
              contentPosition={{ top: '25%', left: '50%' }}
              accessibilityLabel=""
            />
          ))}
        </ScrollView>
      </GestureDetector>
      {canSwipe ? <PagingArrows onStep={step} /> : null}
    </>
  );
}

const styles = StyleSheet.create({ whole: { width: '100%', height: '100%' } });
