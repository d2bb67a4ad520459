import { Image } from 'expo-image';
import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Navbar, useAppWidth } from '@/ui/kit';
import { FittedText } from '@/ui/kit/FittedText';
import { useHeaderPosition } from '@/ui/kit/useHeaderPosition';
import { useTheme } from '@/ui/theme';

export const GIFT_HEADER_TITLE_COLOR = '#3A2E2E';
export const GIFT_HEADER_BACK_ICON_COLOR = '#3A2E2E90';

const AWNING_IMAGES = {
  light: require('../../../assets/economy/shop/giftshop-header-bg.png') as number,
  dark: require('../../../assets/economy/shop/giftshop-header-bg-dark.png') as number,
};
const IMAGE_ASPECT_RATIO = 393 / 157;
/** The part of the image that shows the awning, as a fraction of the image's height. */
const AWNING_HEIGHT_RATIO = 99 / 157;

/** Returns the position of the awning's bottom edge. The content of the screen begins below it. */
export const useGiftHeaderHeight = (): number => useHeaderPosition().bottom;

interface GiftHeaderProps {
  title: string;
  right: ReactNode;
}

/**
 * The header of the shop's screens, with the image of an awning. The content of the screen scrolls
 * under the awning.
 */
export function GiftHeader({ title, right }: GiftHeaderProps) {
  const { colorScheme } = useTheme();
  const width = useAppWidth();
  const headerBottom = useGiftHeaderHeight();
  const [rightWidth, setRightWidth] = useState(0);
  const isDark = colorScheme === 'dark';
  // The awning must end at the bottom of the header. If the header is taller than the awning,
  // enlarge the image.
  const height = Math.max(width / IMAGE_ASPECT_RATIO, headerBottom / AWNING_HEIGHT_RATIO);

  return (
    <View pointerEvents="box-none" className="absolute inset-x-0 top-0 z-10">
      <View
        pointerEvents="none"
        className="absolute w-full"
        style={{ height, top: headerBottom - AWNING_HEIGHT_RATIO * height }}
      >
        <Image
          source={AWNING_IMAGES[colorScheme]}
          accessibilityLabel=""
          contentFit="fill"
          style={StyleSheet.absoluteFill}
        />
      </View>
      <Navbar
        transparent
        backIconColor={isDark ? '#FFFFFF' : GIFT_HEADER_BACK_ICON_COLOR}
        title={
          // Remount the title when the width of the buttons on the right changes, so that the text
          // is fitted to the remaining width again.
          <CentredTitle
            key={rightWidth}
            title={title}
            rightWidth={rightWidth}
            color={isDark ? '#FFFFFF' : GIFT_HEADER_TITLE_COLOR}
          />
        }
        right={
          <View
            className="flex-row items-center gap-2"
            onLayout={({ nativeEvent }) => setRightWidth(nativeEvent.layout.width)}
          >
            {right}
          </View>
        }
      />
    </View>
  );
}

/** The space on each side of the title that the navigation bar keeps free for buttons. */
const RESERVED_SIDE_WIDTH = 40;
const GAP_BESIDE_TITLE = 8;

interface CentredTitleProps {
  title: string;
  /** The width of the buttons to the right of the title. */
  rightWidth: number;
  color: string;
}

/**
 * A title between two equal spacers, which centre the title. If the title needs more space, the
 * left spacer shrinks first, because of its high `flexShrink`. Then the text gets smaller.
 */
function CentredTitle({ title, rightWidth, color }: CentredTitleProps) {
  const spacerWidth = Math.max(0, rightWidth - RESERVED_SIDE_WIDTH + GAP_BESIDE_TITLE);
  const spacer = { flexGrow: 1, flexBasis: spacerWidth };
  return (
    <View className="w-full flex-row">
      <View style={{ ...spacer, flexShrink: 1e6 }} />
      <FittedText
        role="heading"
        minimumFontScale={0.65}
        className="shrink font-semibold [font-size:17px] [line-height:22px]"
        style={{ color }}
      >
        {title}
      </FittedText>
      <View style={spacer} />
    </View>
  );
}
