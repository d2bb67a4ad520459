import { Path } from 'react-native-svg';
import { Icon, type SquareIconProps } from '../Icon';

export const ResetSvg = ({ color, size = 16 }: SquareIconProps) => (
  <Icon width={size} view={[16, 16]}>
    <Path
      d="M3.7 5.8a5.2 5.2 0 1 1-.7 3.6"
      stroke={color ?? '#9D9D9D'}
      strokeWidth={1.5}
      strokeLinecap="round"
    />
    <Path
      d="M2.7 2.6v3.9h3.9z"
      fill={color ?? '#9D9D9D'}
      stroke={color ?? '#9D9D9D'}
      strokeLinejoin="round"
    />
  </Icon>
);
