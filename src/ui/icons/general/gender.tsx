import { G, Path } from 'react-native-svg';
import { Icon, type IconProps } from '../Icon';
import { usePrimaryColor } from '../iconColors';
import { getCirclePath } from '../shapes';

const STROKE_PROPS = {
  strokeWidth: 1.33333,
  strokeLinecap: 'round',
  strokeLinejoin: 'round',
} as const;

export function FemaleIcon({ color, width = 8, height = 13 }: IconProps) {
  return (
    <Icon width={width} height={height} view={[8, 13]}>
      <G stroke={usePrimaryColor(color)} {...STROKE_PROPS}>
        <Path d={getCirclePath(4, 4, 3.33)} />
        <Path d="M4 7.33V12.3M2 9.9H6" />
      </G>
    </Icon>
  );
}

export function MaleIcon({ color, width = 11, height = 11 }: IconProps) {
  return (
    <Icon width={width} height={height} view={[11, 11]}>
      <G stroke={color ?? '#3ABDFF'} {...STROKE_PROPS}>
        <Path d={getCirclePath(4.2, 6.8, 3.33)} />
        <Path d="M6.6 4.4L10.3 0.7M7.3 0.7H10.3V3.7" />
      </G>
    </Icon>
  );
}
