import { G, Path } from 'react-native-svg';
import { Icon, type SquareIconProps } from '../Icon';
import { useMutedColor } from '../iconColors';

const chainLink =
  'M7.4 17H6.4A5 5 0 0 1 6.4 7H10.9A5 5 0 0 1 15.82 12.87A1 1 0 0 1 13.85 12.52' +
  'A3 3 0 0 0 10.9 9H6.4A3 3 0 0 0 6.4 15H7.4A1 1 0 0 1 7.4 17z';

export function Link({ color, size = 16 }: SquareIconProps) {
  return (
    <Icon width={size} view={[24, 24]}>
      <G transform="rotate(-45 12 12)" fill={useMutedColor(color)}>
        <Path d={chainLink} />
        <Path d={chainLink} transform="rotate(180 12 12)" />
      </G>
    </Icon>
  );
}
