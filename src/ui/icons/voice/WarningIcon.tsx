/*
 * Draws an exclamation mark on a white disc; its dot is a line of 0.01 units that the round caps
 * widen to 3.
 */
import { Circle, Path } from 'react-native-svg';
import { Icon } from '../Icon';
import { useMutedColor } from '../iconColors';

export function WarningIcon({ size = 40 }: { size?: number }) {
  return (
    <Icon width={size} view={[40, 40]}>
      <Circle cx={20} cy={20} r={20} fill="#ffffff" />
      <Path
        d="M20 10.5v11.5M20 29h.01"
        stroke={useMutedColor()}
        strokeWidth={3}
        strokeLinecap="round"
      />
    </Icon>
  );
}
