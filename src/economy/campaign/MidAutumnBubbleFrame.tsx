import { Text, View, type StyleProp, type ViewStyle } from 'react-native';
import { cn } from '@/core/app';
import { getBubbleSlices, NineSliceImage, type BubbleSenderType } from '@/ui/bubbles';

/**
 * Sizes in the original image of the bubble, in pixels. The component scales them to its `height`.
 */
const BUBBLE_IMAGE_SIZES = { height: 132, cornerWidth: 60, cornerHeight: 63 };

interface MidAutumnBubbleFrameProps {
  children: string;
  sender?: BubbleSenderType;
  height: number;
  paddingHorizontal?: number;
  style?: StyleProp<ViewStyle>;
  textClassName: string;
}

/** Shows one line of text in the chat bubble that users can get in the Mid-Autumn campaign. */
export function MidAutumnBubbleFrame({
  children,
  sender = 'role',
  height,
  paddingHorizontal = Math.round(height * 0.45),
  style,
  textClassName,
}: MidAutumnBubbleFrameProps) {
  const scale = height / BUBBLE_IMAGE_SIZES.height;
  return (
    <View
      pointerEvents="none"
      style={[
        {
          height,
          minWidth: height,
          paddingHorizontal,
          justifyContent: 'center',
          overflow: 'hidden',
        },
        style,
      ]}
    >
      <NineSliceImage
        slices={getBubbleSlices('mid-autumn-festival', sender)!}
        cornerSize={{
          width: BUBBLE_IMAGE_SIZES.cornerWidth * scale,
          height: BUBBLE_IMAGE_SIZES.cornerHeight * scale,
        }}
      />
      <Text
        numberOfLines={1}
        allowFontScaling={false}
        className={cn('text-center text-[#333333]', textClassName)}
      >
        {children}
      </Text>
    </View>
  );
}
