import { Circle, G, Path } from 'react-native-svg';
import { Icon } from '../Icon';
import { usePrimaryColor, useTextColor } from '../iconColors';
import { getCirclePath } from '../shapes';

const needle = 'M18.24 9.76L16.12 16.12L9.76 18.24L11.88 11.88z';

/** The icon of the tab where users discover roles. Despite its name, it shows a compass. */
export function Person2() {
  const color = useTextColor();
  return (
    <Icon width={28} view={[28, 28]}>
      <G opacity={0.6} stroke={color} strokeWidth={2}>
        <Circle cx={14} cy={14} r={10} />
        <Path d={needle} strokeLinejoin="round" />
      </G>
    </Icon>
  );
}

export function Person2Active() {
  const color = usePrimaryColor();
  return (
    <Icon width={28} view={[28, 28]}>
      <Path d={getCirclePath(14, 14, 11) + needle} fill={color} fillRule="evenodd" />
    </Icon>
  );
}
