import { Image } from 'expo-image';
import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Navbar, useAppWidth } from '@/ui/kit';
import { useHeaderPosition } from '@/ui/kit/useHeaderPosition';
import { useTheme } from '@/ui/theme';
import { CentredTitle } from './CentredTitle';

/** The title's colour in light mode. In dark mode, the title is white. */
export const GIFT_HEADER_TITLE_COLOR = '#3A2E2E';
/** The colour of the back button in light mode. In dark mode, the button is white. */
export const GIFT_HEADER_BACK_ICON_COLOR = '#3A2E2E90';
const HEADER_COLORS = {
  light: { title: GIFT_HEADER_TITLE_COLOR, backIcon: GIFT_HEADER_BACK_ICON_COLOR },
  dark: { title: '#FFFFFF', backIcon: '#FFFFFF' },
};

const BACKGROUND_IMAGES = {
  light: require('../../../assets/economy/shop/giftshop-header-bg.png') as number,
  dark: require('../../../assets/economy/shop/giftshop-header-bg-dark.png') as number,
};
const IMAGE_ASPECT_RATIO = 393 / 157;
/**
 * The height of the visible part of the background image, as a fraction of the image's height. The
 * lower part of the image is empty.
 */
const VISIBLE_HEIGHT_RATIO = 99 / 157;

/** Returns the height of the shop's header. The content of the screen begins below the header. */
export const useGiftShopHeaderHeight = (): number => useHeaderPosition().bottom;

interface GiftShopHeaderProps {
  title: string;
  right: ReactNode;
}

/** The header of the shop's screens. The content of the screen scrolls under the header. */
export function GiftShopHeader({ title, right }: GiftShopHeaderProps) {
  const { colorScheme } = useTheme();
  const width = useAppWidth();
  const headerBottom = useGiftShopHeaderHeight();
  const [rightWidth, setRightWidth] = useState(0);
  const colors = HEADER_COLORS[colorScheme];
  // The visible part of the image ends at the bottom of the header. Make the image taller if this
  // part would otherwise not reach the top of the screen.
  const height = Math.max(width / IMAGE_ASPECT_RATIO, headerBottom / VISIBLE_HEIGHT_RATIO);

  return (
    <View pointerEvents="box-none" className="absolute inset-x-0 top-0 z-10">
      <View
        pointerEvents="none"
        className="absolute w-full"
        style={{ height, top: headerBottom - VISIBLE_HEIGHT_RATIO * height }}
      >
        <Image
          source={BACKGROUND_IMAGES[colorScheme]}
          accessibilityLabel=""
          contentFit="fill"
          style={StyleSheet.absoluteFill}
        />
      </View>
      <Navbar
        transparent
        backIconColor={colors.backIcon}
        title={<CentredTitle title={title} rightWidth={rightWidth} color={colors.title} />}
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
