import { Image } from 'expo-image';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector, type PanGesture } from 'react-native-gesture-handler';
import { getLocalFilePrefix } from '@/core/media';
import { isWeb } from '@/platform/device';
import { Picture } from '@/ui/kit';
import { toPages } from './pages';
import type { useCarousel } from './useCarousel';

const appIcon = require('../../../../assets/images/icon.png') as number;

interface RoleCarouselProps {
  pictures: string[];
  width: number;
  height: number;
  carousel: Pick<ReturnType<typeof useCarousel>, 'scroller' | 'rest' | 'firstPage'>;
  canPage: boolean;
  /** Runs beside the paging. */
  swipeUp: PanGesture;
}

/** A role's pictures, one a page, going round. */
export function RoleCarousel({
  pictures,
  width,
  height,
  carousel: { scroller, rest, firstPage },
  canPage,
  swipeUp,
}: RoleCarouselProps) {
  if (pictures.length === 0) {
    return (
      <View pointerEvents="none" style={StyleSheet.absoluteFill}>
        <Image source={appIcon} style={styles.whole} contentFit="cover" accessibilityLabel="" />
      </View>
    );
  }
  // Browsers scroll by themselves, and leave the other direction to the gesture.
  const gesture = isWeb ? swipeUp : Gesture.Simultaneous(swipeUp, Gesture.Native());
  return (
    <GestureDetector gesture={gesture} touchAction="pan-x">
      <ScrollView
        ref={scroller}
        horizontal
        pagingEnabled
        nestedScrollEnabled
        scrollEnabled={canPage}
        showsHorizontalScrollIndicator={false}
        contentOffset={{ x: firstPage * width, y: 0 }}
        style={StyleSheet.absoluteFill}
        {...rest}
      >
        {toPages(pictures).map(({ key, uri }) => (
          <Picture
            tellsFailure
            key={key}
            source={getLocalFilePrefix(uri)}
            style={{ width, height }}
            // On a wide page the upper part stays, where faces are.
            contentPosition={{ top: '25%', left: '50%' }}
            accessibilityLabel=""
          />
        ))}
      </ScrollView>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({ whole: { width: '100%', height: '100%' } });
