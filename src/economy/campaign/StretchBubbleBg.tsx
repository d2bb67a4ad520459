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
 * Calculates three columns that together fill the parent: the left end of the image, the stretched
 * middle and the right end. `image.left` is the position of the image within its column. Returns no
 * columns if the parent is too small.
 */
function getImageColumns(
  parentSize: { width: number; height: number },
  imageSize: Omit<StretchBubbleBgProps, 'source'>,
) {
  const height = roundToPixel(parentSize.height);
  if (height <= 0) return [];
  // Scale the image to the height of the parent. Below, only the middle of the image is stretched
  // to fill the width.
  const scale = height / imageSize.srcH;
  const scaledWidth = roundToPixel(imageSize.srcW * scale);
  const leftWidth = roundToPixel(imageSize.srcLeft * scale);
  const rightWidth = roundToPixel(imageSize.srcRight * scale);
  const shownMiddleWidth = roundToPixel(parentSize.width) - leftWidth - rightWidth;
  if (shownMiddleWidth <= 0) return [];
  // Calculate how much to stretch the middle of the image, so that it fills the space between the
  // two ends.
  const scaledMiddleWidth = Math.max(PHYSICAL_PIXEL, scaledWidth - leftWidth - rightWidth);
  const stretch = shownMiddleWidth / scaledMiddleWidth;

  // The image is drawn in three parts, which overlap by one pixel, so that no gap is visible
  // between them.
  return [
    { left: 0, width: leftWidth + PHYSICAL_PIXEL, image: { width: scaledWidth, left: 0 } },
    {
      left: leftWidth,
      width: shownMiddleWidth,
      image: { width: scaledWidth * stretch, left: -leftWidth * stretch },
    },
    {
      left: leftWidth + shownMiddleWidth - PHYSICAL_PIXEL,
      width: rightWidth + PHYSICAL_PIXEL,
      image: { width: scaledWidth, left: rightWidth - scaledWidth + PHYSICAL_PIXEL },
    },
  ].map((column) => ({ ...column, height }));
}

/**
 * Fills its parent with an image. Stretches only the middle of the image, so that its ends keep
 * their shape.
 */
export function StretchBubbleBg({ source, ...imageSize }: StretchBubbleBgProps) {
  const [parentSize, setParentSize] = useState({ width: 0, height: 0 });
  return (
    <View
      pointerEvents="none"
      style={StyleSheet.absoluteFill}
      onLayout={({ nativeEvent }) => setParentSize(nativeEvent.layout)}
    >
      {getImageColumns(parentSize, imageSize).map(({ image, ...column }, index) => (
        <View key={index} style={{ position: 'absolute', overflow: 'hidden', ...column }}>
          <Image
            source={source}
            resizeMode="stretch"
            fadeDuration={0}
            style={{ position: 'absolute', height: column.height, ...image }}
          />
        </View>
      ))}
    </View>
  );
}
