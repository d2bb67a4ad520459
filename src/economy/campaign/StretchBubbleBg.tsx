import { useState } from 'react';
import { Image, PixelRatio, StyleSheet, View } from 'react-native';

/** All sizes are in pixels of the image file, not in points on the screen. */
interface StretchBubbleBgProps {
  source: number;
  srcW: number;
  srcH: number;
  /** The width of the left end of the image, which is not stretched. */
  srcLeft: number;
  /** The width of the right end of the image, which is not stretched. */
  srcRight: number;
}

const PHYSICAL_PIXEL = 1 / PixelRatio.get();

const roundToPixel = (size: number) => PixelRatio.roundToNearestPixel(size);

/**
 * Calculates three columns that fill the parent: the left end of the image, the stretched middle
 * and the right end. Each column contains the whole image, positioned relative to the column, and
 * clips it.
 */
function getImageColumns(
  parentSize: { width: number; height: number },
  { srcW, srcH, srcLeft, srcRight }: Omit<StretchBubbleBgProps, 'source'>,
) {
  // Scale the image to the height of the parent. Then stretch only the middle of the image, to fill
  // the width.
  const scale = parentSize.height / srcH;
  const imageWidth = roundToPixel(srcW * scale);
  const leftWidth = roundToPixel(srcLeft * scale);
  const rightWidth = roundToPixel(srcRight * scale);
  const middleWidth = roundToPixel(parentSize.width) - leftWidth - rightWidth;
  if (scale <= 0 || middleWidth <= 0) return [];
  const stretch = middleWidth / (imageWidth - leftWidth - rightWidth);

  return [
    { column: { left: 0, width: leftWidth }, image: { left: 0, width: imageWidth } },
    {
      // The middle overlaps both ends by one pixel, so that no gap is visible between the columns.
      column: { left: leftWidth - PHYSICAL_PIXEL, width: middleWidth + 2 * PHYSICAL_PIXEL },
      image: { left: PHYSICAL_PIXEL - leftWidth * stretch, width: imageWidth * stretch },
    },
    {
      column: { right: 0, width: rightWidth },
      image: { right: 0, width: imageWidth },
    },
  ];
}

/**
 * Fills its parent with an image. Stretches only the middle of the image, so that its ends keep
 * their shape.
 */
export function StretchBubbleBg({ source, ...imageSizes }: StretchBubbleBgProps) {
  const [parentSize, setParentSize] = useState({ width: 0, height: 0 });
  return (
    <View
      pointerEvents="none"
      style={StyleSheet.absoluteFill}
      onLayout={({ nativeEvent }) => setParentSize(nativeEvent.layout)}
    >
      {getImageColumns(parentSize, imageSizes).map(({ column, image }, index) => (
        <View key={index} style={[styles.column, column]}>
          <Image
            source={source}
            resizeMode="stretch"
            fadeDuration={0}
            style={[styles.image, image]}
          />
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { position: 'absolute', height: '100%', overflow: 'hidden' },
  image: { position: 'absolute', height: '100%' },
});
