import { Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';
import { rgbToHex, useTheme } from '@/ui/theme';

const LATIN_BUBBLE_PATH =
  'M5 1h14a5 5 0 0 1 5 5v12a5 5 0 0 1-5 5h-8.500l-4.600 4.300c-.7.6-1.700.2-1.700-.8V23A5 5 0 0 1 0 18V6a5 5 0 0 1 5-5z' +
  'M10.800 5.500h2.400L17.700 18h-2.500l-1.100-3.200H9.900L8.800 18H6.300zM12 8.500l-1.400 4.200h2.800z';
const CHINESE_BUBBLE_PATH =
  'M31 9h14a5 5 0 0 1 5 5v12a5 5 0 0 1-4.200 4.900v3.600c0 1-1 1.400-1.700.8L39.500 31H31a5 5 0 0 1-5-5V14a5 5 0 0 1 5-5z' +
  'M36.900 12.800h2.200V15h-2.200zM32 16h12v2h-1.600l-3.200 3.600L44 27h-2.400L38 22.950 34.400 27H32l4.800-5.400L33.600 18H32zM36 18h4l-2 2.250z';

/** Two speech bubbles with a Latin and a Chinese character. */
export function TranslateIcon({ size = 50, color }: { size?: number; color?: string }) {
  const { colors } = useTheme();
  return (
    <Icon width={size} height={(size * 36) / 50} view={[50, 36]}>
      <Path
        d={LATIN_BUBBLE_PATH + CHINESE_BUBBLE_PATH}
        fillRule="evenodd"
        fill={color ?? rgbToHex(colors.primary)}
      />
    </Icon>
  );
}
