import { Image } from 'expo-image';
import { useState, type ReactNode } from 'react';
import { View } from 'react-native';
import { useTheme } from '@/ui/theme';

const BACKGROUND_IMAGES = {
  light: require('../../../assets/economy/cabinet/gift-item-content-bg.png') as number,
  dark: require('../../../assets/economy/cabinet/gift-item-content-bg-dark.png') as number,
};
const IMAGE_WIDTH = 358;
const IMAGE_HEIGHT = 190;
/**
 * The height of the top part and of the bottom part of the background image. Only the part between
 * them is stretched, so that the round corners keep their shape.
 */
const UNSTRETCHED_PART_HEIGHT = 40;

interface ImageSliceProps {
  source: number;
  /** The height of the whole image, of which only a part is visible. */
  height: number;
  /** The height that is cut off at the top of the image. */
  hiddenHeight: number;
}

const ImageSlice = ({ source, height, hiddenHeight }: ImageSliceProps) => (
  <Image
    source={source}
    accessibilityLabel=""
    contentFit="fill"
    style={{ position: 'absolute', left: 0, right: 0, height, top: -hiddenHeight }}
  />
);

/** The drawer below a gift. The drawer is as tall as its content. */
export function GiftCommentBackground({ width, children }: { width: number; children: ReactNode }) {
  const source = BACKGROUND_IMAGES[useTheme().colorScheme];
  const [height, setHeight] = useState(0);
  const imageHeight = (IMAGE_HEIGHT * width) / IMAGE_WIDTH;
  const capHeight = (UNSTRETCHED_PART_HEIGHT * width) / IMAGE_WIDTH;
  const middleHeight = Math.max(0, height - 2 * capHeight);
  const stretch = middleHeight / (imageHeight - 2 * capHeight);
  return (
    <View
      className="-mt-px rounded-b-[30px] px-[26px] pb-[26px] pt-4"
      style={{ boxShadow: '0 10px 22px #B4506E24' }}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
    >
      <View aria-hidden pointerEvents="none" className="absolute inset-0">
        <View className="overflow-hidden" style={{ height: capHeight }}>
          <ImageSlice source={source} height={imageHeight} hiddenHeight={0} />
        </View>
        {/*
         * The middle slice overlaps the top and bottom slices, because gaps would be visible while
         * the card is enlarged.
         */}
        <View className="-my-px overflow-hidden" style={{ height: middleHeight + 2 }}>
          <ImageSlice
            source={source}
            height={imageHeight * stretch}
            hiddenHeight={capHeight * stretch}
          />
        </View>
        <View className="overflow-hidden" style={{ height: capHeight }}>
          <ImageSlice source={source} height={imageHeight} hiddenHeight={imageHeight - capHeight} />
        </View>
      </View>
      {children}
    </View>
  );
}
