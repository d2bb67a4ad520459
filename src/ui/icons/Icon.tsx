import type { ReactNode } from 'react';
import Svg from 'react-native-svg';

/** An icon that takes one size for both sides. */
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
 * What all icons share: a drawing in a view box, scaled to its size. Screen readers pass over it;
 * the name belongs to the control around it.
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
