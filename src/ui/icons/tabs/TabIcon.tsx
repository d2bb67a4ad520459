import { G, Path } from 'react-native-svg';
import { Icon } from '../Icon';
import { usePrimaryColor, useTextColor } from '../iconColors';

export interface TabDrawing {
  outline: string;
  /**
   * Closed shapes within the outline. They are filled in the inactive icon, and cut out of the
   * active icon.
   */
  innerShapes: string;
}

export function InactiveTabIcon({ outline, innerShapes }: TabDrawing) {
  const color = useTextColor();
  return (
    <Icon width={28} view={[28, 28]}>
      <G opacity={0.6}>
        <Path d={outline} stroke={color} strokeWidth={2} strokeLinejoin="round" />
        <Path d={innerShapes} fill={color} fillRule="evenodd" />
      </G>
    </Icon>
  );
}

/**
 * The icon of the selected tab. The stroke makes the filled shape as large as the icons of the
 * other tabs.
 */
export function ActiveTabIcon({ outline, innerShapes }: TabDrawing) {
  const color = usePrimaryColor();
  return (
    <Icon width={28} view={[28, 28]}>
      <Path d={outline} stroke={color} strokeWidth={2} strokeLinejoin="round" />
      <Path d={outline + innerShapes} fill={color} fillRule="evenodd" />
    </Icon>
  );
}
