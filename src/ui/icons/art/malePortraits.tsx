import { Ellipse, G, Path } from 'react-native-svg';
import { useMutedColor } from '../iconColors';
import { PortraitDisc } from './PortraitDisc';
import { PortraitFeatures } from './PortraitFeatures';

function Man({ color, opacity }: { color: string; opacity: number }) {
  const tone = { fill: color, fillOpacity: opacity };
  return (
    <>
      <Path d="M14 122c0-19 11-28 30-31l3.5-.6h25l3.5.6c19 3 30 12 30 31z" {...tone} />
      <G fill="white">
        <Path d="M52 68h16v17.5c0 3 1.8 5 4.5 5.6-2.6 4.6-7 7-12.5 7s-9.9-2.4-12.5-7c2.7-.6 4.5-2.6 4.5-5.600z" />
        <Ellipse cx={39.5} cy={57.5} rx={4.2} ry={5.2} />
        <Ellipse cx={80.5} cy={57.5} rx={4.2} ry={5.2} />
      </G>
      <Path
        d="M41 54C35.5 42 36.5 31 46 27.500C50 22 58 20 66 21.500C78 23 86.5 33 79 54z"
        {...tone}
      />
      <Path d="M52 72h16v6.500c-2.3 3-5 4.5-8 4.500s-5.7-1.5-8-4.500z" {...tone} />
      <Path
        d="M41 51C42.5 48 43.5 45 43.8 41.500C52 42.5 61 40.5 66.5 36C69 39.5 72.5 41.8 76.2 42.500C76.5 45.5 77.5 48.5 79 51V57C79 69 70.5 78 60 78S41 69 41 57z"
        fill="white"
      />
      <PortraitFeatures color={color} opacity={opacity} />
    </>
  );
}

export const Male = () => (
  <PortraitDisc width={120} color="#3ABDFF" opacity={0.15}>
    <Man color="#3ABDFF" opacity={0.9} />
  </PortraitDisc>
);

export function MaleNonSelected() {
  const color = useMutedColor();
  return (
    <PortraitDisc width={121} color={color} opacity={0.04}>
      <Man color={color} opacity={0.4} />
    </PortraitDisc>
  );
}
