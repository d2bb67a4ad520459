import { Image } from 'expo-image';
import type { ReactNode } from 'react';
import { View, type DimensionValue } from 'react-native';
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
const CAP_HEIGHT = 40;
const MIDDLE_HEIGHT = IMAGE_HEIGHT - 2 * CAP_HEIGHT;

interface VerticalArea {
  top?: DimensionValue;
  bottom?: DimensionValue;
  height?: DimensionValue;
}

/** The area of the whole image, relative to a view that shows only the middle of the image. */
const WHOLE_IMAGE_AREA: VerticalArea = {
  height: `${(100 * IMAGE_HEIGHT) / MIDDLE_HEIGHT}%`,
  top: `${(-100 * CAP_HEIGHT) / MIDDLE_HEIGHT}%`,
};

interface ImagePartProps {
  source: number;
  /** The position and height of the visible part of the image, relative to the background. */
  area: VerticalArea;
  /** The position and height of the whole image, relative to the visible part. */
  image: VerticalArea;
}

const ImagePart = ({ source, area, image }: ImagePartProps) => (
  <View className="absolute inset-x-0 overflow-hidden" style={area}>
    <Image
      source={source}
      accessibilityLabel=""
      contentFit="fill"
      style={[{ position: 'absolute', left: 0, right: 0 }, image]}
    />
  </View>
);

/** Draws the background of the role's comment below a gift. The background grows with the comment. */
export function GiftCommentBackground({ width, children }: { width: number; children: ReactNode }) {
  const source = BACKGROUND_IMAGES[useTheme().colorScheme];
  const scale = width / IMAGE_WIDTH;
  const imageHeight = IMAGE_HEIGHT * scale;
  const capHeight = CAP_HEIGHT * scale;
  // The middle overlaps the top and the bottom by one point, because gaps would be visible while the
  // card is enlarged.
  const middleMargin = capHeight - 1;
  return (
    <View
      className="-mt-px rounded-b-[30px] px-[26px] pb-[26px] pt-4"
      style={{ minHeight: 2 * capHeight, boxShadow: '0 10px 22px #B4506E24' }}
    >
      <View aria-hidden pointerEvents="none" className="absolute inset-0">
        <ImagePart
          source={source}
          area={{ top: 0, height: capHeight }}
          image={{ top: 0, height: imageHeight }}
        />
        <ImagePart
          source={source}
          area={{ top: middleMargin, bottom: middleMargin }}
          image={WHOLE_IMAGE_AREA}
        />
        <ImagePart
          source={source}
          area={{ bottom: 0, height: capHeight }}
          image={{ bottom: 0, height: imageHeight }}
        />
      </View>
      {children}
    </View>
  );
}
