import { Image } from 'expo-image';
import { useRef, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector, GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';
import { ErrorIllustration } from '@/ui/illustrations';
import { useMouseAndKeyboardCropping } from './useMouseAndKeyboardCropping';
import type { CropCanvas } from './useCropEditor';

interface CropAreaProps {
  canvas: CropCanvas;
  /** Shown until the image has loaded. */
  loading?: ReactNode;
  /** Elements on top of the image, such as the mask and the frame. */
  children: ReactNode;
}

type LoadedImage = NonNullable<CropCanvas['image']>;

/** The image at its fitted size in the middle of the area, moved and zoomed by the user. */
function CropImage({ image, canvas }: { image: LoadedImage; canvas: CropCanvas }) {
  const { fitted, area, movement } = canvas;
  const left = (area.width - fitted.width) / 2;
  const top = (area.height - fitted.height) / 2;
  return (
    <Animated.View
      pointerEvents="none"
      style={[fitted, styles.image, { left, top }, movement.imageStyle]}
    >
      <Image
        source={image.uri}
        style={StyleSheet.absoluteFill}
        contentFit="fill"
        accessibilityLabel=""
      />
    </Animated.View>
  );
}

/** The part of a crop editor in which the user moves and zooms the image. */
export function CropArea({ canvas, loading, children }: CropAreaProps) {
  const { image, isUnreadable, setArea, movement } = canvas;
  const view = useRef<View>(null);
  useMouseAndKeyboardCropping(view, movement.moveImage);
  const placeholder = isUnreadable ? <ErrorIllustration /> : loading;
  return (
    <View
      ref={view}
      className="flex-1 overflow-hidden"
      onLayout={({ nativeEvent: { layout } }) =>
        setArea({ width: layout.width, height: layout.height })
      }
    >
      {/* On Android, gestures in a modal need a root view of their own. */}
      <GestureHandlerRootView style={StyleSheet.absoluteFill}>
        <GestureDetector gesture={movement.gesture}>
          <View className="flex-1 items-center justify-center web:cursor-move">
            {image ? <CropImage image={image} canvas={canvas} /> : placeholder}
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
