import { Path } from 'react-native-svg';
import { Icon, type SquareIconProps } from '@/ui/icons/Icon';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';

/** An icon with two arrows in opposite directions. */
export function ModelSwitchIcon({ size = 12, color }: SquareIconProps) {
  const { colorScheme } = useTheme();
  return (
    <Icon width={size} view={[12, 12]}>
      <Path
        d="M1.4 4.4H8.4Q9.6 4.4 8.8 3.5L7.2 2M10.6 7.6H3.6Q2.4 7.6 3.2 8.5L4.8 10"
        stroke={color ?? FIGMA_COLOR_TOKENS[colorScheme].primeContrastDark40}
        strokeWidth={1.3}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Icon>
  );
}
