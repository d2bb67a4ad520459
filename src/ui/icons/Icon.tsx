import type { ReactNode } from 'react';
import Svg from 'react-native-svg';

export interface SquareIconProps {
  color?: string | null;
  size?: number;
}

export interface IconProps {
  color?: string | null;
  width?: number;
  height?: number;
}

/**
 * Base of all icons: scales a drawing from its view box to the icon's size. Screen readers skip
 * icons, so the control around an icon needs a label.
 */
export function Icon({
  width,
  height = width,
  view,
  children,
}: {
  width: number | string;
  height?: number | string;
  view: [width: number, height: number];
  children: ReactNode;
}) {
  return (
    <Svg width={width} height={height} viewBox={`0 0 ${view.join(' ')}`} fill="none" aria-hidden>
      {children}
    </Svg>
  );
}
