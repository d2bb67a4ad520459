import { Image } from 'expo-image';
import { useRef, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector, GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';
import { ErrorIllustration } from '@/ui/illustrations';
import { useMouseAndKeyboard } from './useMouseAndKeyboard';
import type { CropCanvas } from './useCropEditor';

interface CropAreaProps {
  canvas: CropCanvas;
  /** Shown until the image has loaded. */
  loading?: ReactNode;
  /** Drawn above the image, such as the mask and the frame. */
  children: ReactNode;
}

/** The area in which the user moves and zooms an image. */
export function CropArea({ canvas, loading, children }: CropAreaProps) {
  const { image, isUnreadable, fitted, area, onMeasure, gesture, imageStyle, moveImage } = canvas;
  const view = useRef<View>(null);
  useMouseAndKeyboard(view, moveImage);
  return (
    <View
      ref={view}
      className="flex-1 overflow-hidden"
      onLayout={({ nativeEvent: { layout } }) =>
        onMeasure({ width: layout.width, height: layout.height })
      }
    >
      <GestureHandlerRootView style={StyleSheet.absoluteFill}>
        <GestureDetector gesture={gesture}>
          <View className="flex-1 items-center justify-center web:cursor-move">
            {image ? (
              <Animated.View
                pointerEvents="none"
                style={[
                  fitted,
                  styles.image,
                  {
                    left: (area.width - fitted.width) / 2,
                    top: (area.height - fitted.height) / 2,
                  },
                  imageStyle,
                ]}
              >
                <Image
                  source={image.uri}
                  style={StyleSheet.absoluteFill}
                  contentFit="fill"
                  accessibilityLabel=""
                />
              </Animated.View>
            ) : isUnreadable ? (
              <ErrorIllustration />
            ) : (
              loading
            )}
          </View>
        </GestureDetector>
      </GestureHandlerRootView>
      <View pointerEvents="none" style={StyleSheet.absoluteFill}>
        {isUnreadable ? null : children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({ image: { position: 'absolute' } });
