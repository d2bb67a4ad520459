import { Circle, Path } from 'react-native-svg';
import { Icon, type SquareIconProps } from '../Icon';
import { useDangerColor, useMutedColor, usePrimaryColor } from '../iconColors';

const ROUND_STROKE_PROPS = { strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/** A waste bin. White by default, so that it is visible on images and coloured backgrounds. */
export const Delete = ({ color, size = 24 }: SquareIconProps) => (
  <Icon width={size} view={[24, 24]}>
    <Path
      d="M4.5 7h15M9.5 7V5.2A1.2 1.2 0 0 1 10.7 4h2.6a1.2 1.2 0 0 1 1.2 1.2V7M6.2 7l.7 11.3a1.8 1.8 0 0 0 1.8 1.7h6.6a1.8 1.8 0 0 0 1.8-1.7L17.8 7M10.2 10.8v5.4M13.8 10.8v5.4"
      stroke={color ?? '#ffffff'}
      strokeWidth={1.2}
      {...ROUND_STROKE_PROPS}
    />
  </Icon>
);

/** An eye icon for texts that other users can see. For private texts, the eye is crossed out. */
export const EyeIcon = ({
  color,
  size = 16,
  isCrossedOut,
}: SquareIconProps & { isCrossedOut?: boolean }) => (
  <Icon width={size} view={[16, 16]}>
    <Path
      d={`M1.5 8C3 5.2 5.3 3.7 8 3.7S13 5.2 14.5 8C13 10.8 10.7 12.3 8 12.3S3 10.8 1.5 8z${isCrossedOut ? 'M3 13L13 3' : ''}`}
      stroke={useMutedColor(color)}
      strokeWidth={1.3}
      {...ROUND_STROKE_PROPS}
    />
    <Circle cx={8} cy={8} r={1.9} stroke={useMutedColor(color)} strokeWidth={1.3} />
  </Icon>
);

export const PlusIcon = ({ color, size = 24 }: SquareIconProps) => {
  const thickness = Math.max(2, Math.round(size * 0.06));
  const [edge, middle] = [thickness / 2, size / 2];
  return (
    <Icon width={size} view={[size, size]}>
      <Path
        d={`M${edge} ${middle}H${size - edge}M${middle} ${edge}V${size - edge}`}
        stroke={useMutedColor(color)}
        strokeWidth={thickness}
        strokeLinecap="round"
      />
    </Icon>
  );
};

export const TickIcon = ({ color, size = 16 }: SquareIconProps) => (
  <Icon width={size} view={[16, 16]}>
    <Path
      d="M3.2 8.4l3.3 3.2 6.3-6.9"
      stroke={usePrimaryColor(color)}
      strokeWidth={1.8}
      {...ROUND_STROKE_PROPS}
    />
  </Icon>
);

/** An exclamation mark on a disc, for problems that the user has to correct. */
export const AttentionBadge = ({ color, size = 48 }: SquareIconProps) => (
  <Icon width={size} view={[48, 48]}>
    <Circle cx={24} cy={24} r={24} fill={useDangerColor(color)} fillOpacity={0.16} />
    <Circle cx={24} cy={24} r={17} fill={useDangerColor(color)} />
    <Path d="M24 15.5v10M24 32h.01" stroke="#ffffff" strokeWidth={3.4} {...ROUND_STROKE_PROPS} />
  </Icon>
);
