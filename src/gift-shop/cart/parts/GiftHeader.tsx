import { Image } from 'expo-image';
import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Navbar, useColumnWidth } from '@/ui/kit';
import { FittedText } from '@/ui/kit/FittedText';
import { useHeaderPlace } from '@/ui/kit/headerPlace';
import { useTheme } from '@/ui/theme';

export const GIFT_HEADER_TITLE_COLOR = '#3A2E2E';
export const GIFT_HEADER_BACK_ICON_COLOR = '#3A2E2E90';

const PICTURES = {
  light: require('../../../../assets/economy/shop/giftshop-header-bg.png') as number,
  dark: require('../../../../assets/economy/shop/giftshop-header-bg-dark.png') as number,
};
const PICTURE_RATIO = 393 / 157;
/** How much of the picture's height the awning takes. */
const AWNING = 99 / 157;

/** Where the page begins below the awning. */
export const useGiftHeaderHeight = (): number => useHeaderPlace().bottom;

/** Beside the sides of the navigation bar's own place for a title. */
const SIDE = 40;

interface GiftHeaderProps {
  title: string;
  right: ReactNode;
}

/** The shop's awning, under which the page scrolls away. */
export function GiftHeader({ title, right }: GiftHeaderProps) {
  const { colorScheme } = useTheme();
  const width = useColumnWidth();
  const foot = useGiftHeaderHeight();
  const [rightWidth, setRightWidth] = useState(0);
  const isDark = colorScheme === 'dark';
  const side = { flexGrow: 1, flexBasis: Math.max(0, rightWidth - SIDE + 8) };
  const titleColor = isDark ? '#FFFFFF' : GIFT_HEADER_TITLE_COLOR;
  // The awning ends with the bar: it is pulled up on low bars, and longer on high ones.
  const height = Math.max(width / PICTURE_RATIO, foot / AWNING);

  return (
    <View pointerEvents="box-none" className="absolute inset-x-0 top-0 z-10">
      <View
        pointerEvents="none"
        className="absolute w-full"
        style={{ height, top: foot - AWNING * height }}
      >
        <Image
          source={PICTURES[colorScheme]}
          accessibilityLabel=""
          contentFit="fill"
          style={StyleSheet.absoluteFill}
        />
      </View>
      <Navbar
        transparent
        backIconColor={isDark ? '#FFFFFF' : GIFT_HEADER_BACK_ICON_COLOR}
        title={
          // In the middle as long as the right side leaves room for it there.
          <View className="w-full flex-row">
            <View style={[side, styles.yielding]} />
            <FittedText
              // Fitted anew when the right side has taken its place.
              key={rightWidth}
              role="heading"
              minimumFontScale={0.65}
              className="shrink font-semibold [font-size:17px] [line-height:22px]"
              style={{ color: titleColor }}
            >
              {title}
            </FittedText>
            <View style={side} />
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

// It gives way before the title does.
const styles = StyleSheet.create({ yielding: { flexShrink: 1e6 } });
