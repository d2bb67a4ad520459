import { Image, StyleSheet, View } from 'react-native';
import type { NineSliceImageProps } from './nineSliceImageProps';

/**
 * A background for the parent view, made of nine images. The corner images keep their size. The
 * edge and centre images stretch.
 */
export function NineSliceImage({ slices, cornerSize, overflow = 0 }: NineSliceImageProps) {
  const { width, height } = cornerSize;
  // Neighbouring images overlap by one point, because thin lines would otherwise be visible between
  // them.
  const middleColumn = { left: width - 1, right: width - 1, width: 'auto' } as const;
  const middleRow = { top: height - 1, bottom: height - 1, height: 'auto' } as const;
  const parts = [
    [slices.center, { ...middleColumn, ...middleRow }],
    [slices.top, { ...middleColumn, top: 0, height }],
    [slices.bottom, { ...middleColumn, bottom: 0, height }],
    [slices.left, { ...middleRow, left: 0, width }],
    [slices.right, { ...middleRow, right: 0, width }],
    [slices.topLeft, { left: 0, top: 0, width, height }],
    [slices.topRight, { right: 0, top: 0, width, height }],
    [slices.bottomLeft, { left: 0, bottom: 0, width, height }],
    [slices.bottomRight, { right: 0, bottom: 0, width, height }],
  ] as const;
  return (
    <View
      pointerEvents="none"
      style={{
        position: 'absolute',
        top: -overflow,
        right: -overflow,
        bottom: -overflow,
        left: -overflow,
      }}
    >
      {parts.map(([image, position], index) => (
        <Image
          key={index}
          source={image}
          style={[styles.part, position]}
          resizeMode="stretch"
          fadeDuration={0}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ part: { position: 'absolute' } });
