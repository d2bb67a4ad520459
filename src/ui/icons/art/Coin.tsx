import { useId } from 'react';
import { Circle, G, LinearGradient, Path, RadialGradient, Stop } from 'react-native-svg';
import { Icon } from '../Icon';
import { SvgDefinitions } from './SvgDefinitions';

const center = { cx: 10.36, cy: 10.211 };
const LETTER_P_PATH = 'M8.3 13.9V6.7H10.9a2.3 2.3 0 0 1 0 4.6H8.3';

/** The coin of the app's currency, Pirra. */
export function Coin({ size = 24 }: { size?: number }) {
  const id = useId();
  const [rim, face, sheen] = [`${id}rim`, `${id}face`, `${id}sheen`];
  return (
    <Icon width={size} view={[21, 21]}>
      <SvgDefinitions>
        <LinearGradient
          id={rim}
          x1={0}
          x2={0}
          y1={1.23047}
          y2={19.1925}
          gradientUnits="userSpaceOnUse"
        >
          <Stop offset={0} stopColor="#FFEAA0" />
          <Stop offset={0.45} stopColor="#FFCA45" />
          <Stop offset={1} stopColor="#D78300" />
        </LinearGradient>
        <RadialGradient
          id={face}
          cx={591.03}
          cy={544.426}
          r={1161.34}
          gradientUnits="userSpaceOnUse"
        >
          <Stop offset={0} stopColor="#FFF3B0" />
          <Stop offset={0.45} stopColor="#FFC94A" />
          <Stop offset={0.85} stopColor="#FFB214" />
          <Stop offset={1} stopColor="#E59100" />
        </RadialGradient>
        <LinearGradient
          id={sheen}
          x1={0}
          x2={0}
          y1={3.71484}
          y2={7.42319}
          gradientUnits="userSpaceOnUse"
        >
          <Stop offset={0} stopColor="#fff" stopOpacity={0.85} />
          <Stop offset={0.7} stopColor="#fff" stopOpacity={0} />
        </LinearGradient>
      </SvgDefinitions>
      <Circle {...center} r={8.981} fill={`url(#${rim})`} />
      <Circle {...center} r={7.742} fill={`url(#${face})`} />
      <Circle {...center} r={6.503} stroke="#fff" strokeOpacity={0.45} strokeWidth={0.464536} />
      <Path
        d="M4.3 8.1A6.5 6.5 0 0 1 16.42 8.1C14.6 6.7 12.6 6 10.36 6S6.1 6.7 4.3 8.1z"
        fill={`url(#${sheen})`}
        opacity={0.8}
      />
      <G strokeLinecap="round" strokeLinejoin="round" strokeWidth={1.27747}>
        <Path d={LETTER_P_PATH} transform="translate(0 0.284)" stroke="#000" strokeOpacity={0.25} />
        <Path d={LETTER_P_PATH} stroke="#fff" />
        <Path d="M8.3 9.4V6.7H10.9" stroke="#fff" strokeOpacity={0.65} strokeWidth={0.567766} />
      </G>
    </Icon>
  );
}
