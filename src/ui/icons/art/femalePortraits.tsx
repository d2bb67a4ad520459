import type { ReactNode } from 'react';
import { Path } from 'react-native-svg';
import { rgbToRgba, useTheme } from '../../theme';
import { useMutedColor, usePrimaryColor } from '../iconColors';
import { PortraitDisc } from './PortraitDisc';
import { PortraitFeatures } from './PortraitFeatures';

const shoulders = 'M20 122c0-18 10-26.5 27-29.500l6-1.500h14l6 1.500c17 3 27 11.5 27 29.500z';

function Woman({
  color,
  opacity,
  children,
}: {
  color: string;
  opacity: number;
  /** The shoulders. They are drawn in front of the hair. */
  children: ReactNode;
}) {
  const tone = { fill: color, fillOpacity: opacity };
  return (
    <>
      <Path
        d="M60 19C42 19 33.5 31 33.5 48C33.5 66 32 79 27 90C33 94.5 40 95.5 47 94L60 90L73 94C80 95.5 87 94.5 93 90C88 79 86.5 66 86.5 48C86.5 31 78 19 60 19z"
        {...tone}
      />
      {children}
      <Path
        d="M54 68h12v18.500c0 2.6 1.6 4.4 4 5-2.2 4-5.6 6-10 6s-7.8-2-10-6c2.4-.6 4-2.4 4-5z"
        fill="white"
      />
      <Path d="M54 72h12v6.500c-1.7 2.8-3.7 4.2-6 4.200s-4.3-1.4-6-4.200z" {...tone} />
      <Path
        d="M42 54C49.5 50.5 56 44 58.5 35.500C62.5 44.5 69.5 51 78 54V57C78 68.5 70 78 60 78S42 68.5 42 57z"
        fill="white"
      />
      <PortraitFeatures color={color} opacity={opacity} />
    </>
  );
}

export function Female() {
  const color = usePrimaryColor();
  const { colors } = useTheme();
  return (
    <PortraitDisc width={120} color={color} opacity={0.2}>
      <Woman color={color} opacity={1}>
        <Path d={shoulders} fill={rgbToRgba(colors.primary, 0.6)} />
      </Woman>
    </PortraitDisc>
  );
}

export function FemaleNonSelected() {
  const color = useMutedColor();
  return (
    <PortraitDisc width={121} color={color} opacity={0.04}>
      <Woman color={color} opacity={0.4}>
        <Path d={shoulders} fill="white" />
        <Path d={shoulders} fill={color} fillOpacity={0.4} opacity={0.6} />
      </Woman>
    </PortraitDisc>
  );
}
