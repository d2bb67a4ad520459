import { useState } from 'react';
import { Image, PixelRatio, StyleSheet, View } from 'react-native';

interface StretchBubbleBgProps {
  source: number;
  /**
   * The size of the image, and the widths of its left and right ends, in pixels of the image. The
   * ends are not stretched.
   */
  srcW: number;
  srcH: number;
  srcLeft: number;
  srcRight: number;
}

const PHYSICAL_PIXEL = 1 / PixelRatio.get();

const roundToPixel = (size: number) => PixelRatio.roundToNearestPixel(size);

/**
 * Fills its parent with an image. Stretches only the middle of the image, so that its ends keep
 * their shape.
 */
export function StretchBubbleBg({ source, srcW, srcH, srcLeft, srcRight }: StretchBubbleBgProps) {
  const [parentSize, setParentSize] = useState({ width: 0, height: 0 });
  const height = roundToPixel(parentSize.height);
  const scale = height / srcH;
  const width = roundToPixel(srcW * scale);
  const left = roundToPixel(srcLeft * scale);
  const right = roundToPixel(srcRight * scale);
  const sourceMiddleWidth = Math.max(PHYSICAL_PIXEL, width - left - right);
  const middleWidth = roundToPixel(parentSize.width) - left - right;
  // The parts overlap by one pixel, so that no gap is visible between them.
  const columns = [
    { left: 0, width: left + PHYSICAL_PIXEL, image: { width, left: 0 } },
    {
      left,
      width: middleWidth,
      image: {
        width: (middleWidth * width) / sourceMiddleWidth,
        left: (-left * middleWidth) / sourceMiddleWidth,
      },
    },
    {
      left: left + middleWidth - PHYSICAL_PIXEL,
      width: right + PHYSICAL_PIXEL,
      image: { width, left: right - width + PHYSICAL_PIXEL },
    },
  ];

  return (
    <View
      pointerEvents="none"
      style={StyleSheet.absoluteFill}
      onLayout={({ nativeEvent }) => setParentSize(nativeEvent.layout)}
    >
      {height > 0 && middleWidth > 0
        ? columns.map(({ image, ...column }, index) => (
            <View
              key={index}
              style={{ position: 'absolute', height, overflow: 'hidden', ...column }}
            >
              <Image
                source={source}
                resizeMode="stretch"
                fadeDuration={0}
                style={{ position: 'absolute', height, ...image }}
              />
            </View>
          ))
        : null}
    </View>
  );
}
