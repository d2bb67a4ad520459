import { useState } from 'react';
import { Image, PixelRatio, StyleSheet, View } from 'react-native';

interface StretchBubbleBgProps {
  source: number;
  /** The size of the image and the widths of its two ends, in pixels of the image. */
  srcW: number;
  srcH: number;
  srcLeft: number;
  srcRight: number;
}

const PIXEL = 1 / PixelRatio.get();

const round = (size: number) => PixelRatio.roundToNearestPixel(size);

/** Fills its parent with an image. Only the middle of the image is stretched. */
export function StretchBubbleBg({ source, srcW, srcH, srcLeft, srcRight }: StretchBubbleBgProps) {
  const [box, setBox] = useState({ width: 0, height: 0 });
  const height = round(box.height);
  const scale = height / srcH;
  const [width, left, right] = [srcW, srcLeft, srcRight].map((size) => round(size * scale)) as [
    number,
    number,
    number,
  ];
  const middle = Math.max(PIXEL, width - left - right);
  const room = round(box.width) - left - right;
  // The parts overlap by one pixel, so that no gap is visible between them.
  const columns = [
    { left: 0, width: left + PIXEL, image: { width, left: 0 } },
    {
      left,
      width: room,
      image: { width: (room * width) / middle, left: (-left * room) / middle },
    },
    {
      left: left + room - PIXEL,
      width: right + PIXEL,
      image: { width, left: right - width + PIXEL },
    },
  ];

  return (
    <View
      pointerEvents="none"
      style={StyleSheet.absoluteFill}
      onLayout={({ nativeEvent }) => setBox(nativeEvent.layout)}
    >
      {height > 0 && room > 0
        ? columns.map(({ image, ...column }, index) => (
            <View key={index} style={{ position: 'absolute', height, overflow: 'hidden', ...column }}>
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
