import { Path, Rect } from 'react-native-svg';
import { Icon, type IconProps } from '../Icon';
import { useMutedColor, usePrimaryColor } from '../iconColors';

/** The radio button of the selected option. */
export function Selected({ color, width = 20, height = 20 }: IconProps) {
  return (
    <Icon width={width} height={height} view={[20, 20]}>
      <Rect width={20} height={20} rx={10} fill={usePrimaryColor(color)} />
      <Path
        d="M5.625 10L8.75 13.125L15 6.875"
        stroke="white"
        strokeWidth={1.875}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Icon>
  );
}

/** The radio button of an option that is not selected. */
export function UnSelected({ color, width = 20, height = 20 }: IconProps) {
  return (
    <Icon width={width} height={height} view={[20, 20]}>
      <Rect x={0.5} y={0.5} width={19} height={19} rx={9.5} stroke={useMutedColor(color)} />
    </Icon>
  );
}
