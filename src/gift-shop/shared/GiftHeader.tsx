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

/** The space on each side of the title that the navigation bar keeps free for buttons. */
const RESERVED_SIDE_WIDTH = 40;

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
  const sideStyle = { flexGrow: 1, flexBasis: Math.max(0, rightWidth - RESERVED_SIDE_WIDTH + 8) };
  const titleColor = isDark ? '#FFFFFF' : GIFT_HEADER_TITLE_COLOR;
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
          // The spacers on both sides centre the title. If the title needs more space, the left
          // spacer shrinks.
          <View className="w-full flex-row">
            <View style={[sideStyle, styles.yielding]} />
            <FittedText
              // Remount the title when the width of the buttons on the right changes, so that the
              // text is fitted to the remaining width again.
              key={rightWidth}
              role="heading"
              minimumFontScale={0.65}
              className="shrink font-semibold [font-size:17px] [line-height:22px]"
              style={{ color: titleColor }}
            >
              {title}
            </FittedText>
            <View style={sideStyle} />
          </View>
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

// The left spacer shrinks before the title does, because of its high `flexShrink`.
const styles = StyleSheet.create({ yielding: { flexShrink: 1e6 } });
