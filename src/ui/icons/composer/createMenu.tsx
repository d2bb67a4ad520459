import { Path } from 'react-native-svg';
import { Icon, type IconProps, type SquareIconProps } from '../Icon';
import { getCirclePath } from '../shapes';
import { squareWithPencilPath } from '../squareWithPencilPath';

/** An icon with a square and a pencil, for the button that creates a role. */
export function IndexCreateIcon({ color, size = 16 }: SquareIconProps) {
  return (
    <Icon width={size} view={[16, 16]}>
      <Path d={squareWithPencilPath} transform="scale(0.8)" fill={color ?? 'white'} />
    </Icon>
  );
}

const person = (x: number) =>
  `${getCirclePath(x, 3.9, 3.1)}M${x - 5} 13.4c0-3.3 2-5.2 5-5.2s5 1.9 5 5.2a1 1 0 0 1-1 1h-8a1 1 0 0 1-1-1z`;

/** An icon with two people, for the button that creates a group chat. */
export function IndexCreateGroupIcon({ color, width = 18, height = 17 }: IconProps) {
  return (
    <Icon width={width} height={height} view={[22, 15]}>
      <Path d={person(5.4) + person(16.6)} fill={color ?? 'white'} />
    </Icon>
  );
}
