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
 * and the right end. Each column contains the whole image and clips it.
 */
function getImageColumns(
  parentSize: { width: number; height: number },
  { srcW, srcH, srcLeft, srcRight }: Omit<StretchBubbleBgProps, 'source'>,
) {
  const height = roundToPixel(parentSize.height);
  if (height <= 0) return [];
  // Scale the image to the height of the parent. Then stretch only the middle of the image, to fill
  // the width.
  const scale = height / srcH;
  const scaledWidth = roundToPixel(srcW * scale);
  const leftWidth = roundToPixel(srcLeft * scale);
  const rightWidth = roundToPixel(srcRight * scale);
  const shownMiddleWidth = roundToPixel(parentSize.width) - leftWidth - rightWidth;
  if (shownMiddleWidth <= 0) return [];
  // Calculate how much to stretch the middle of the image, so that it fills the space between the
  // two ends.
  const scaledMiddleWidth = Math.max(PHYSICAL_PIXEL, scaledWidth - leftWidth - rightWidth);
  const stretch = shownMiddleWidth / scaledMiddleWidth;

  // The columns overlap by one pixel, so that no gap is visible between them.
  return [
    {
      columnStyle: { left: 0, width: leftWidth + PHYSICAL_PIXEL, height },
      imageStyle: { left: 0, width: scaledWidth, height },
    },
    {
      columnStyle: { left: leftWidth, width: shownMiddleWidth, height },
      imageStyle: { left: -leftWidth * stretch, width: scaledWidth * stretch, height },
    },
    {
      columnStyle: {
        left: leftWidth + shownMiddleWidth - PHYSICAL_PIXEL,
        width: rightWidth + PHYSICAL_PIXEL,
        height,
      },
      imageStyle: { left: rightWidth - scaledWidth + PHYSICAL_PIXEL, width: scaledWidth, height },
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
      {getImageColumns(parentSize, imageSizes).map(({ columnStyle, imageStyle }, index) => (
        <View key={index} style={[styles.column, columnStyle]}>
          <Image
            source={source}
            resizeMode="stretch"
            fadeDuration={0}
            style={[styles.image, imageStyle]}
          />
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { position: 'absolute', overflow: 'hidden' },
  image: { position: 'absolute' },
});
