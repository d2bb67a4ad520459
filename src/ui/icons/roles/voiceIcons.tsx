/*
 * Draws small icons on square view boxes through `Icon`. Two of them pass their optional `color`
 * to a colour hook for the stroke, while the star and the play button have fixed sizes and
 * colours.
 */
import { Circle, Path } from 'react-native-svg';
import { Icon, type SquareIconProps } from '../Icon';
import { useMutedColor, usePrimaryColor } from '../iconColors';

/**
 * `as const` keeps the literal type 'round'; widened to string, the values would not fit the cap
 * and join props of a Path.
 */
const ROUND_STROKE_PROPS = { strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

export const Star = () => (
  <Icon width={24} view={[24, 24]}>
    <Path
      d="M10 4.5c.7 4.6 2.4 6.3 7 7-4.6.7-6.3 2.4-7 7-.7-4.6-2.4-6.3-7-7 4.6-.7 6.3-2.4 7-7zM18.3 2.3c.3 2.1 1.1 2.9 3.2 3.2-2.1.3-2.9 1.1-3.2 3.2-.3-2.1-1.1-2.9-3.2-3.2 2.1-.3 2.9-1.1 3.2-3.2zM18.5 15.5c.3 1.9 1 2.6 2.9 2.9-1.9.3-2.6 1-2.9 2.9-.3-1.9-1-2.6-2.9-2.9 1.9-.3 2.6-1 2.9-2.9z"
      fill="#ffffff"
    />
  </Icon>
);

export const WandShine = ({ color, size = 24 }: SquareIconProps) => (
  <Icon width={size} view={[24, 24]}>
    <Path
      d="M4.3 17.7L13.7 8.3a1.7 1.7 0 0 1 2.4 2.4L6.7 20.1a1.7 1.7 0 0 1-2.4-2.4zM12 10l2.4 2.4M15.5 2.8v2.4M21.2 8.5h-2.4M19.7 4.3l-1.8 1.8M10.8 4.5l1.3 1.3M19.5 13.2l-1.3-1.3"
      stroke={usePrimaryColor(color)}
      strokeWidth={1.6}
      {...ROUND_STROKE_PROPS}
    />
  </Icon>
);

/**
 * The dot of the question mark is a line of 0.01 units, which the round caps widen to 1.8.
 */
export const HelpIcon = ({ color, size = 24 }: SquareIconProps) => (
  <Icon width={size} view={[24, 24]}>
    <Circle cx={12} cy={12} r={8.7} stroke={useMutedColor(color)} strokeWidth={1.7} />
    <Path
      d="M9.7 9.7a2.35 2.35 0 1 1 3.5 2c-.8.5-1.2.9-1.2 1.8M12 16.3h.01"
      stroke={useMutedColor(color)}
      strokeWidth={1.8}
      {...ROUND_STROKE_PROPS}
    />
  </Icon>
);

const triangle =
  'M14 11.7c0-.9 1-1.5 1.8-1l7.6 5.2a1.3 1.3 0 0 1 0 2.2l-7.6 5.2c-.8.5-1.8-.1-1.8-1z';

/**
 * Shows the two bars while `isPlaying` is true and the triangle otherwise, so the sign stands for
 * the next action, not the current state.
 */
export const PlayPauseDisc = ({ isPlaying }: { isPlaying: boolean }) => (
  <Icon width={34} view={[34, 34]}>
    <Circle cx={17} cy={17} r={17} fill="#ffffff" />
    {isPlaying ? (
      <Path d="M13.5 12v10M20.5 12v10" stroke="#F25483" strokeWidth={3.4} strokeLinecap="round" />
    ) : (
      <Path d={triangle} fill="#F25483" />
    )}
  </Icon>
);
