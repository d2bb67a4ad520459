import { Path } from 'react-native-svg';
import { Icon, type SquareIconProps } from '../Icon';
import { usePrimaryColor } from '../iconColors';

const HALF_CIRCLE_ARROW_PATH = 'M2.4 8A5.6 5.6 0 0 1 12.2 4.3L13.6 5.8M13.6 2.5V5.8H10.3';

/**
 * An icon with two circular arrows, for the button that switches between the two editors for roles.
 */
export function Switch({ color, size = 16 }: SquareIconProps) {
  const stroke = {
    stroke: usePrimaryColor(color),
    strokeWidth: 1.33333,
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
  } as const;
  return (
    <Icon width={size} view={[16, 16]}>
      <Path d={HALF_CIRCLE_ARROW_PATH} {...stroke} />
      <Path d={HALF_CIRCLE_ARROW_PATH} transform="rotate(180 8 8)" {...stroke} />
    </Icon>
  );
}
