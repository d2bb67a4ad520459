import { useId, type ReactNode } from 'react';
import { Ellipse, LinearGradient, Path, Stop } from 'react-native-svg';
import { SvgDefinitions } from '../icons/art/SvgDefinitions';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme/useTheme';
import { createIllustrationColorsAndGradients, type IllustrationColorsAndGradients } from './paint';

interface IllustrationSceneProps {
  /** The shadow below the drawing: the x and y of its centre, and half of its width. */
  shadow: [x: number, y: number, radius: number];
  height?: number;
  children: (paint: IllustrationColorsAndGradients) => ReactNode;
}

/** Default height of an illustration, in points. The width is 1.2 times the height. */
const DEFAULT_HEIGHT = 140;

/**
 * Draws the oval background and the shadow of an illustration for empty and error screens. Passes
 * the colours to the function `children`, which draws the rest.
 */
export function IllustrationScene({
  shadow: [x, y, radius],
  height = DEFAULT_HEIGHT,
  children,
}: IllustrationSceneProps) {
  const { colorScheme } = useTheme();
  const { gradients, paint } = createIllustrationColorsAndGradients(colorScheme, useId());
  return (
    <Icon width={1.2 * height} height={height} view={[120, 100]}>
      <SvgDefinitions>
        {gradients.map(({ id, name, stops }) => (
          <LinearGradient
            key={id}
            id={id}
            x1={0}
            y1={0}
            x2={name === 'groundFill' ? 0 : 0.2}
            y2={1}
          >
            <Stop offset={name === 'whiteFill' ? 0.45 : 0} stopColor={stops[0]} />
            <Stop offset={1} stopColor={stops[1]} />
          </LinearGradient>
        ))}
      </SvgDefinitions>
      <Path
        d="M60 13C90 13 111 30 111 54S94 90 60 90 9 78 9 54 30 13 60 13z"
        fill={paint.groundFill}
      />
      <Ellipse cx={x} cy={y} rx={radius} ry={2.6} fill={paint.shade} opacity={0.38} />
      {children(paint)}
    </Icon>
  );
}

interface SparkleProps {
  x: number;
  y: number;
  size: number;
  color: string;
}

/** A star with four points. */
export function Sparkle({ x, y, size, color }: SparkleProps) {
  const [near, far] = [0.16 * size, 0.3 * size];
  const arm = (dx: number, dy: number) => `${x + dx} ${y + dy}`;
  return (
    <Path
      d={
        `M${arm(0, -size)}C${arm(near, -far)} ${arm(far, -near)} ${arm(size, 0)}` +
        `C${arm(far, near)} ${arm(near, far)} ${arm(0, size)}` +
        `C${arm(-near, far)} ${arm(-far, near)} ${arm(-size, 0)}` +
        `C${arm(-far, -near)} ${arm(-near, -far)} ${arm(0, -size)}z`
      }
      fill={color}
    />
  );
}
