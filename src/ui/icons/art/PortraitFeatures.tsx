import { Ellipse, G, Path } from 'react-native-svg';

/** Cheeks, eyes, nose and mouth, the same in every portrait. */
export function PortraitFeatures({ color, opacity }: { color: string; opacity: number }) {
  return (
    <>
      <G fill={color} fillOpacity={Math.min(1, opacity / 0.9)} opacity={0.2}>
        <Ellipse cx={48} cy={64} rx={4} ry={2.6} />
        <Ellipse cx={72} cy={64} rx={4} ry={2.6} />
      </G>
      <G fill={color} fillOpacity={opacity}>
        <Ellipse cx={52} cy={57} rx={1.9} ry={2.5} />
        <Ellipse cx={68} cy={57} rx={1.9} ry={2.5} />
      </G>
      <Path
        d="M60.4 59.5L59 63.4H60.8M56 68.2C57.2 69.7 58.6 70.4 60 70.4S62.8 69.7 64 68.2"
        stroke={color}
        strokeOpacity={opacity}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </>
  );
}
