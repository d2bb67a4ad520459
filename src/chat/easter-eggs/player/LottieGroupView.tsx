import { useId } from 'react';
import { Ellipse, LinearGradient, Path, Stop } from 'react-native-svg';
import { SvgDefinitions } from '@/ui/icons/art/SvgDefinitions';
import type { LottieGradient, LottieGroup, LottieShape } from './lottie';
import { toSvgPathData } from './shapeGeometry';

type ShapeType = LottieShape['ty'];
type ShapeOfType<Wanted extends ShapeType> = Extract<LottieShape, { ty: Wanted }>;

const findShape = <Wanted extends ShapeType>(group: LottieGroup, kind: Wanted) =>
  group.it.find((shape): shape is ShapeOfType<Wanted> => shape.ty === kind);

const toRgbColor = (channels: number[]): string =>
  `rgb(${channels
    .slice(0, 3)
    .map((channel) => Math.round(channel * 255))
    .join(', ')})`;

const parseGradientStops = ({ p, k }: LottieGradient) =>
  Array.from({ length: p }, (_, at) => {
    const [offset = 0, ...color] = k.k.slice(at * 4, at * 4 + 4);
    return { offset, color: toRgbColor(color) };
  });

/** Draws the shapes of a group. All shapes have the fill and the stroke of the group. */
export function LottieGroupView({ group }: { group: LottieGroup }) {
  const id = useId();
  const fill = findShape(group, 'fl');
  const gradient = findShape(group, 'gf');
  const stroke = findShape(group, 'st');
  const fillColor = fill ? toRgbColor(fill.c.k) : 'none';
  const strokeProps = stroke
    ? {
        stroke: toRgbColor(stroke.c.k),
        strokeOpacity: stroke.o.k / 100,
        strokeWidth: stroke.w.k,
        strokeLinecap: 'round' as const,
        strokeLinejoin: 'round' as const,
      }
    : undefined;
  const paintProps = {
    fill: gradient ? `url(#${id})` : fillColor,
    fillOpacity: ((gradient ?? fill)?.o.k ?? 100) / 100,
    ...strokeProps,
  };
  return (
    <>
      {gradient ? (
        <SvgDefinitions>
          <LinearGradient
            id={id}
            gradientUnits="userSpaceOnUse"
            x1={gradient.s.k[0]}
            y1={gradient.s.k[1]}
            x2={gradient.e.k[0]}
            y2={gradient.e.k[1]}
          >
            {parseGradientStops(gradient.g).map(({ offset, color }) => (
              <Stop key={offset} offset={offset} stopColor={color} />
            ))}
          </LinearGradient>
        </SvgDefinitions>
      ) : null}
      {group.it.map((shape, at) => {
        if (shape.ty === 'sh')
          return <Path key={at} d={toSvgPathData(shape.ks.k)} {...paintProps} />;
        if (shape.ty !== 'el') return null;
        const [cx, cy] = shape.p.k;
        const [width = 0, height = 0] = shape.s.k;
        return <Ellipse key={at} cx={cx} cy={cy} rx={width / 2} ry={height / 2} {...paintProps} />;
      })}
    </>
  );
}
