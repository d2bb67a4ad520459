import { Circle, Path } from 'react-native-svg';
import { Icon, type IconProps, type SquareIconProps } from '../Icon';
import { useDangerColor, usePrimaryColor } from '../iconColors';
import { bar } from '../shapes';

const cross = bar(232, 232, 792, 792, 160) + bar(792, 232, 232, 792, 160);

/** A bold cross that marks errors. */
export function Wrong({ color, size = 14 }: SquareIconProps) {
  return (
    <Icon width={size} view={[1024, 1024]}>
      <Path d={cross} fill={useDangerColor(color)} />
    </Icon>
  );
}

/** A check mark on a disc, for the selected item of a list. Fills its container. */
export function Checked() {
  return (
    <Icon width="100%" view={[20, 20]}>
      <Circle cx={10} cy={10} r={10} fill={usePrimaryColor()} />
      <Path
        d="M5.9 10.2L8.8 13L14.2 7.2"
        stroke="white"
        strokeWidth={1.5}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Icon>
  );
}

const asterisk =
  bar(4, 0.9, 4, 8.1, 1.4) + bar(0.88, 2.7, 7.12, 6.3, 1.4) + bar(0.88, 6.3, 7.12, 2.7, 1.4);

export function RequiredIcon({ color, width = 8, height = 9 }: IconProps) {
  return (
    <Icon width={width} height={height} view={[8, 9]}>
      <Path d={asterisk} fill={useDangerColor(color)} />
    </Icon>
  );
}
