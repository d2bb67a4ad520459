/*
 * Draws five upright bars that are 3, 8.4, 15, 8.4 and 3 units tall without their round caps, all
 * centred on y 12.
 */
import { Path } from 'react-native-svg';
import { Icon, type SquareIconProps } from '../Icon';
import { useMutedColor } from '../iconColors';

export function VoiceIcon({ color, size = 24 }: SquareIconProps) {
  return (
    <Icon width={size} view={[24, 24]}>
      <Path
        d="M4 10.5v3M8 7.8v8.4M12 4.5v15M16 7.8v8.4M20 10.5v3"
        stroke={useMutedColor(color)}
        strokeWidth={2}
        strokeLinecap="round"
      />
    </Icon>
  );
}
