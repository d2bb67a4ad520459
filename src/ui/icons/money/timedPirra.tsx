import { useId } from 'react';
import { Circle, LinearGradient, Path, Rect, Stop } from 'react-native-svg';
import { SvgDefinitions } from '../art/SvgDefinitions';
import { Icon } from '../Icon';

/** An info icon beside the note that a part of the balance expires. */
export const TimedPirraInfoSvg = () => (
  <Icon width={10} view={[10, 10]}>
    <Circle cx={5} cy={5} r={4.4} stroke="#FF77AC" strokeOpacity={0.5} />
    <Path
      d="M5 2.8V5.4M5 7.2V7.25"
      stroke="#FF77AC"
      strokeOpacity={0.5}
      strokeWidth={1.2}
      strokeLinecap="round"
    />
  </Icon>
);

/** A badge with the text "LTD", for things that are available for a limited time. */
export function TimeLimitedSvg() {
  const id = useId();
  return (
    <Icon width={26} height={15} view={[26, 15]}>
      <SvgDefinitions>
        <LinearGradient id={id} x1={0} y1={0} x2={1} y2={0}>
          <Stop offset={0} stopColor="#FF662F" />
          <Stop offset={1} stopColor="#FF5EFE" />
        </LinearGradient>
      </SvgDefinitions>
      <Rect width={26} height={15} rx={7.5} fill={`url(#${id})`} />
      <Path
        d="M6 4.7v5.6h2.8M10.3 4.7h4.4M12.5 4.7v5.6M16.8 4.7v5.6h1.2a2.8 2.8 0 0 0 0-5.6z"
        stroke="#ffffff"
        strokeWidth={1.4}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Icon>
  );
}
