/*
 * Draws the icons as SVG shapes that take a `size` and a `color`. Coordinates and stroke widths
 * are in the units of each icon's `view`, not in points, so a shape moved to another `view` needs
 * new numbers.
 */
import { Circle, Path, Rect } from 'react-native-svg';
import { Icon, type SquareIconProps } from '@/ui/icons/Icon';

/**
 * `as const` keeps 'round' a literal type, which the SVG props require.
 */
const LINE_STYLE = { strokeWidth: 1.3, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/**
 * Gives six dots, row by row: y 7.8 with x 5, 8 and 11, then y 11 with the same x.
 */
const CALENDAR_DOTS = [7.8, 11].flatMap((y) => [5, 8, 11].map((x) => ({ x, y })));

/**
 * The two strokes at the top run from y 1.5 to 4.1 and so cross the frame's edge at 2.9.
 */
export const ChatSearchDateIcon = ({ size = 16, color = '#333333' }: SquareIconProps) => (
  <Icon width={size} view={[16, 16]}>
    <Rect x={1.9} y={2.9} width={12.2} height={11.4} rx={3} stroke={color!} {...LINE_STYLE} />
    <Path d="M5.2 1.5v2.6M10.8 1.5v2.6" stroke={color!} {...LINE_STYLE} />
    {CALENDAR_DOTS.map(({ x, y }) => (
      <Circle key={`${x} ${y}`} cx={x} cy={y} r={0.95} fill={color!} />
    ))}
  </Icon>
);

/**
 * The lower arrow is the upper one turned halfway around the centre (8, 8): the tip at (11.1, 6.7)
 * becomes (4.9, 9.3). Change both together.
 */
export const ChatSearchTransferIcon = ({ size = 16, color = '#333333' }: SquareIconProps) => (
  <Icon width={size} view={[16, 16]}>
    <Circle cx={8} cy={8} r={6.5} stroke={color!} {...LINE_STYLE} />
    <Path d="M4.9 6.7h6.2L9.4 5M11.1 9.3H4.9L6.6 11" stroke={color!} {...LINE_STYLE} />
  </Icon>
);

export const ChatSearchMembersIcon = ({ size = 16, color = '#333333' }: SquareIconProps) => (
  <Icon width={size} view={[16, 16]}>
    <Circle cx={8} cy={5.1} r={3.1} stroke={color!} {...LINE_STYLE} />
    <Path d="M2.2 14.2c.5-3 2.7-4.6 5.8-4.6s5.3 1.6 5.8 4.6" stroke={color!} {...LINE_STYLE} />
  </Icon>
);

/**
 * The lid ends at y 8 (4.9 + 3.1), exactly where the sides of the box begin.
 */
export const ChatSearchGiftIcon = ({ size = 16, color = '#333333' }: SquareIconProps) => (
  <Icon width={size} view={[16, 16]}>
    <Rect x={1.8} y={4.9} width={12.4} height={3.1} rx={1.1} stroke={color!} {...LINE_STYLE} />
    <Path
      d="M2.9 8v4.6c0 1 .7 1.7 1.7 1.7h6.8c1 0 1.7-.7 1.7-1.7V8M8 4.9v9.4M8 4.9C7 2.3 5.9 1.5 4.9 1.6c-1.7.2-1.8 2.7.1 3.3M8 4.9c1-2.6 2.1-3.4 3.1-3.3 1.7.2 1.8 2.7-.1 3.3"
      stroke={color!}
      {...LINE_STYLE}
    />
  </Icon>
);

/**
 * `strokeWidth` must follow the spread, or the 1.3 of `LINE_STYLE` would replace it.
 */
export const ExpiredTransferIcon = ({ size = 30, color = '#ffffff' }: SquareIconProps) => (
  <Icon width={size} view={[34, 34]}>
    <Circle cx={17} cy={17} r={14} stroke={color!} {...LINE_STYLE} strokeWidth={2.2} />
    <Path d="M17 9.8V17l4.6 3" stroke={color!} {...LINE_STYLE} strokeWidth={2.2} />
  </Icon>
);

export const MagnifierIcon = ({ size = 18, color = '#333333' }: SquareIconProps) => (
  <Icon width={size} view={[20, 20]}>
    <Circle cx={9} cy={9} r={5.9} stroke={color!} {...LINE_STYLE} strokeWidth={1.7} />
    <Path d="M13.4 13.4l3.6 3.6" stroke={color!} {...LINE_STYLE} strokeWidth={1.7} />
  </Icon>
);

/**
 * `color` fills only the disc. The cross stays white, so a white `color` would hide it.
 */
export const ClearIcon = ({ size = 18, color = '#333333' }: SquareIconProps) => (
  <Icon width={size} view={[18, 18]}>
    <Circle cx={9} cy={9} r={8} fill={color!} />
    <Path
      d="M6.3 6.3l5.4 5.4M11.7 6.3l-5.4 5.4"
      stroke="#ffffff"
      strokeWidth={1.6}
      strokeLinecap="round"
    />
  </Icon>
);
