/*
 * Paints a card and two notes with gradients that the icon defines itself. The definitions and the
 * shapes are tied together only by id strings, which are built once per mounted icon.
 */
import { useId } from 'react';
import { Circle, LinearGradient, Path, RadialGradient, Rect, Stop } from 'react-native-svg';
import { SvgDefinitions } from '../art/SvgDefinitions';
import { Icon } from '../Icon';

/** An icon with two musical notes on a card, for the user's own voices. */
export function VoiceCardsIcon({ size = 24 }: { size?: number }) {
  // On the web, SVG ids are shared by the whole page, so each mounted icon needs its own prefix to
  // keep its gradients apart from those of another copy.
  const id = useId();
  const [tint, edge, ink] = [`${id}tint`, `${id}edge`, `${id}ink`];
  // The plain white Rect has to come before the tinted one: the tint fades from 0.45 opacity to 0,
  // so without white below it the background would show through the card.
  return (
    <Icon width={size} view={[24, 24]}>
      <SvgDefinitions>
        <RadialGradient id={tint} cx="50%" cy="100%" r="90%">
          <Stop offset={0} stopColor="#FF9CBE" stopOpacity={0.45} />
          <Stop offset={1} stopColor="#FF9CBE" stopOpacity={0} />
        </RadialGradient>
        <LinearGradient id={edge} x1={0} y1={0} x2={1} y2={1}>
          <Stop offset={0} stopColor="#FFC7DB" />
          <Stop offset={1} stopColor="#FF9CBE" />
        </LinearGradient>
        <LinearGradient id={ink} x1={0} y1={0} x2={0} y2={1}>
          <Stop offset={0} stopColor="#FF4A65" />
          <Stop offset={1} stopColor="#FF9CBE" />
        </LinearGradient>
      </SvgDefinitions>
      <Rect x={3} y={2} width={18} height={20} rx={5} fill="#ffffff" />
      <Rect
        x={3}
        y={2}
        width={18}
        height={20}
        rx={5}
        fill={`url(#${tint})`}
        stroke={`url(#${edge})`}
      />
      <Path
        d="M9.9 15.7V8.3l5.8-1.3v7.4"
        stroke={`url(#${ink})`}
        strokeWidth={1.6}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      <Circle cx={8.2} cy={15.7} r={1.9} fill={`url(#${ink})`} />
      <Circle cx={14} cy={14.4} r={1.9} fill={`url(#${ink})`} />
    </Icon>
  );
}
