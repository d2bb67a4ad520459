import { G, Path } from 'react-native-svg';
import { Icon } from '../Icon';
import { usePrimaryColor, useTextColor } from '../iconColors';

/** One tab's drawing: its outline, and the marks within. */
export interface TabShape {
  outline: string;
  /** Closed shapes: filled while the tab is inactive, cut out of the active icon. */
  marks: string;
}

export function InactiveTabIcon({ outline, marks }: TabShape) {
  const color = useTextColor();
  return (
    <Icon width={28} view={[28, 28]}>
      <G opacity={0.6}>
        <Path d={outline} stroke={color} strokeWidth={2} strokeLinejoin="round" />
        <Path d={marks} fill={color} fillRule="evenodd" />
      </G>
    </Icon>
  );
}

/** The stroke around the filled shape gives both icons of a tab the same silhouette. */
export function ActiveTabIcon({ outline, marks }: TabShape) {
  const color = usePrimaryColor();
  return (
    <Icon width={28} view={[28, 28]}>
      <Path d={outline} stroke={color} strokeWidth={2} strokeLinejoin="round" />
      <Path d={outline + marks} fill={color} fillRule="evenodd" />
    </Icon>
  );
}
