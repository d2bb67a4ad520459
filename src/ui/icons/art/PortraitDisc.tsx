import { useId, type ReactNode } from 'react';
import { Circle, ClipPath, G } from 'react-native-svg';
import { Icon } from '../Icon';
import { SvgDefinitions } from './SvgDefinitions';

/** A round background that also crops the portrait on it. */
export function PortraitDisc({
  width,
  color,
  opacity,
  children,
}: {
  width: number;
  color: string;
  opacity: number;
  children: ReactNode;
}) {
  const disc = useId();
  return (
    <Icon width={width} height={120} view={[width, 120]}>
      <SvgDefinitions>
        <ClipPath id={disc}>
          <Circle cx={60} cy={60} r={60} />
        </ClipPath>
      </SvgDefinitions>
      <G x={(width - 120) / 2}>
        <Circle cx={60} cy={60} r={60} fill={color} fillOpacity={opacity} />
        <G clipPath={`url(#${disc})`}>{children}</G>
      </G>
    </Icon>
  );
}
