import { Image, StyleSheet, View } from 'react-native';
import type { NineSlicesProps } from './nineSlicesProps';

/** A picture behind its box: corners keep their size, edges and middle stretch. */
export function NineSlices({ slices, corner, reach = 0 }: NineSlicesProps) {
  const { width, height } = corner;
  // One point over each seam, so that no hairline shows between the parts.
  const middle = { left: width - 1, right: width - 1, width: 'auto' } as const;
  const between = { top: height - 1, bottom: height - 1, height: 'auto' } as const;
  const parts = [
    [slices.center, { ...middle, ...between }],
    [slices.top, { ...middle, top: 0, height }],
    [slices.bottom, { ...middle, bottom: 0, height }],
    [slices.left, { ...between, left: 0, width }],
    [slices.right, { ...between, right: 0, width }],
    [slices.topLeft, { left: 0, top: 0, width, height }],
    [slices.topRight, { right: 0, top: 0, width, height }],
    [slices.bottomLeft, { left: 0, bottom: 0, width, height }],
    [slices.bottomRight, { right: 0, bottom: 0, width, height }],
  ] as const;
  return (
    <View
      pointerEvents="none"
      style={{ position: 'absolute', top: -reach, right: -reach, bottom: -reach, left: -reach }}
    >
      {parts.map(([image, place], at) => (
        <Image
          key={at}
          source={image}
          style={[styles.part, place]}
          resizeMode="stretch"
          fadeDuration={0}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ part: { position: 'absolute' } });
