import { View } from 'react-native';
import { G, Path, Rect } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';
import { rgbToHex, useTheme } from '@/ui/theme';

function PhoneDrawing({ y, color }: { y: number; color: string }) {
  const { colors } = useTheme();
  return (
    <G transform={`translate(40 ${y})`}>
      <Rect
        width={70}
        height={120}
        rx={14}
        fill={rgbToHex(colors.surface)}
        stroke={color}
        strokeWidth={4}
      />
      <Path
        d="M35 36c-13 0-23 8-23 19 0 6 3 11 8 14l-2 9c0 1 1 2 2 1l9-5c2 .4 4 .6 6 .6 13 0 23-8 23-19.6S48 36 35 36z"
        fill={color}
      />
      <Path
        d="M26 54v2M44 54v2M29 62q6 5 12 0"
        stroke="white"
        strokeWidth={3}
        strokeLinecap="round"
      />
    </G>
  );
}

export const AccountMoveIllustration = () => (
  <View className="mt-6">
    <Icon width={150} height={300} view={[150, 300]}>
      <PhoneDrawing y={6} color="#9AD4F3" />
      <Path
        d="M75 136v22M66 150l9 9 9-9"
        stroke="#FDCC5B"
        strokeWidth={5}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      <PhoneDrawing y={172} color="#FF9CBE" />
    </Icon>
  </View>
);
