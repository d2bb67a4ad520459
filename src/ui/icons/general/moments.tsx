import { Path } from 'react-native-svg';
import { Icon, type IconProps, type SquareIconProps } from '../Icon';
import { useMutedColor, usePrimaryColor, useTextColor } from '../iconColors';
import { getCirclePath } from '../shapes';

const ROUND_STROKE_PROPS = { strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

interface MomentLikeProps {
  stroke?: string;
  fill?: string;
  width?: number;
  height?: number;
}

export function MomentLike({ stroke, fill, width = 16, height = 16 }: MomentLikeProps) {
  return (
    <Icon width={width} height={height} view={[18, 16]}>
      <Path
        d="M9 14.6C5.3 12.1 2 9.4 2 5.9 2 3.6 3.7 1.9 5.8 1.9c1.3 0 2.5.6 3.2 1.7.7-1.1 1.9-1.7 3.2-1.7C14.3 1.9 16 3.6 16 5.9c0 3.5-3.3 6.2-7 8.7z"
        stroke={useMutedColor(stroke)}
        fill={usePrimaryColor(fill)}
        strokeWidth={1.5}
        {...ROUND_STROKE_PROPS}
      />
    </Icon>
  );
}

export function MomentComment({ color, width = 16, height = 16 }: IconProps) {
  return (
    <Icon width={width} height={height} view={[18, 16]}>
      <Path
        d="M9 1.5c-4.1 0-7.2 2.5-7.2 5.8 0 1.9 1 3.5 2.6 4.6l-.5 1.9c-.1.4.3.7.7.5l2.6-1.4c.6.1 1.2.2 1.8.2 4.1 0 7.2-2.5 7.2-5.8S13.1 1.5 9 1.5z"
        stroke={useMutedColor(color)}
        strokeWidth={1.5}
        {...ROUND_STROKE_PROPS}
      />
    </Icon>
  );
}

const GLYPHS = {
  bell: 'M12 3.6c-3.7 0-6.2 2.7-6.2 6.2v2.9c0 .8-.3 1.5-.8 2.1l-.7.9c-.6.8-.1 1.9.9 1.9h13.6c1 0 1.5-1.1.9-1.9l-.7-.9c-.5-.6-.8-1.3-.8-2.1V9.8c0-3.5-2.5-6.2-6.2-6.2zM9.8 20.6c.6.5 1.4.8 2.2.8s1.6-.3 2.2-.8',
  search: `${getCirclePath(10.8, 10.8, 6.9)}M16 16l4.2 4.2`,
  globe: `${getCirclePath(12, 12, 8.6)}M3.6 12h16.8M12 3.4c2.3 2.3 3.5 5.2 3.5 8.6s-1.2 6.3-3.5 8.6c-2.3-2.3-3.5-5.2-3.5-8.6S9.7 5.7 12 3.4z`,
  people: `${getCirclePath(9.4, 8.2, 3.5)}M3 19.2c.2-3.4 2.8-5.6 6.4-5.6s6.2 2.2 6.4 5.6M15.4 4.9a3.5 3.5 0 0 1 0 6.6M17.6 14.2c2 .8 3.3 2.6 3.4 5`,
  lock: 'M7.6 10.6h8.8c1.3 0 2.4 1 2.4 2.4v4.8c0 1.3-1 2.4-2.4 2.4H7.6c-1.3 0-2.4-1-2.4-2.4V13c0-1.3 1-2.4 2.4-2.4zM8.2 10.4V7.6a3.8 3.8 0 0 1 7.6 0v2.8',
};

export type MomentGlyphName = keyof typeof GLYPHS;

/** The line icons in the headers and sheets of the moments. */
export function MomentGlyph({
  name,
  color,
  size = 24,
}: SquareIconProps & { name: MomentGlyphName }) {
  const textColor = useTextColor();
  return (
    <Icon width={size} view={[24, 24]}>
      <Path
        d={GLYPHS[name]}
        stroke={color ?? textColor}
        strokeWidth={1.8}
        {...ROUND_STROKE_PROPS}
      />
    </Icon>
  );
}

/** An icon with three dots, for buttons that show more actions. */
export function MoreIcon({ color, size = 22 }: SquareIconProps) {
  return (
    <Icon width={size} view={[24, 24]}>
      <Path
        d={getCirclePath(5, 12, 2) + getCirclePath(12, 12, 2) + getCirclePath(19, 12, 2)}
        fill={useMutedColor(color)}
      />
    </Icon>
  );
}
