import { Path } from 'react-native-svg';
import { Icon, type SquareIconProps } from '../Icon';
import { useMutedColor } from '../iconColors';

/** A chevron that points to the right. `rotation` turns it clockwise, in degrees. */
export function Arrow({
  color,
  size = 16,
  rotation = 0,
  strokeWidth = 1.5,
}: SquareIconProps & { rotation?: number; strokeWidth?: number }) {
  return (
    <Icon width={size} view={[16, 16]}>
      <Path
        d="M5.9 3.5L10.4 8L5.9 12.5"
        transform={`rotate(${rotation} 8 8)`}
        stroke={useMutedColor(color)}
        strokeWidth={strokeWidth}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Icon>
  );
}
