/*
 * Vector icons for the community screens, drawn as SVG paths inside the shared `Icon`. The caller
 * chooses the colour, and the coordinates refer to a fixed view box, so `size` scales the drawing
 * without changes to the paths. Icons that can be switched on also take `active`, which changes
 * how the same outline is painted.
 */
import { Circle, Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';
import { getCirclePath } from '@/ui/icons/shapes';

interface CommunityIconProps {
  color: string;
  /**
   * The drawn width in points. Stroke widths are in view box units and scale with it: a stroke of
   * 2 in a 24-unit box is 4 points thick at size 48.
   */
  size?: number;
}

type ActiveIconProps = CommunityIconProps & { active?: boolean };

/**
 * Spread into stroked paths to round their ends and corners.
 */
const ROUND_STROKE = { strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

export const CommunityBackIcon = ({ color, size = 24 }: CommunityIconProps) => (
  <Icon width={size} view={[24, 24]}>
    <Path d="M14.8 5.2 8 12l6.8 6.8" stroke={color} strokeWidth={2.6} {...ROUND_STROKE} />
  </Icon>
);

/**
 * The open arc is stroked while the arrowhead at its end is filled, so both need `color`, but
 * through different props.
 */
export const CommunityRefreshIcon = ({ color, size = 24 }: CommunityIconProps) => (
  <Icon width={size} view={[24, 24]}>
    <Path d="M5.3 9.5a7.3 7.3 0 1 1-.3 4.2" stroke={color} strokeWidth={2} {...ROUND_STROKE} />
    <Path
      d="M4.2 5.3c0-.5.6-.8 1-.4l4 3.7c.4.4.2 1.1-.4 1.1l-4.1.1c-.4 0-.7-.3-.7-.7z"
      fill={color}
    />
  </Icon>
);

export const CommunitySettingsIcon = ({ color, size = 24 }: CommunityIconProps) => (
  <Icon width={size} view={[24, 24]}>
    <Path
      d="M10.5 3.4a3 3 0 0 1 3 0l4.6 2.7a3 3 0 0 1 1.5 2.6v6.6a3 3 0 0 1-1.5 2.6l-4.6 2.7a3 3 0 0 1-3 0l-4.6-2.7a3 3 0 0 1-1.5-2.6V8.7a3 3 0 0 1 1.5-2.6z"
      stroke={color}
      strokeWidth={2}
      {...ROUND_STROKE}
    />
    <Circle cx={12} cy={12} r={2.786} stroke={color} strokeWidth={2} />
  </Icon>
);

/**
 * The dots are joined into one path string, so a single fill paints them. Their centres at 5, 12
 * and 19 are evenly spaced around the middle of the box.
 */
export const CommunityMoreIcon = ({ color, size = 24 }: CommunityIconProps) => (
  <Icon width={size} view={[24, 24]}>
    <Path
      d={getCirclePath(5, 12, 2) + getCirclePath(12, 12, 2) + getCirclePath(19, 12, 2)}
      fill={color}
    />
  </Icon>
);

/**
 * The outline is drawn in both states and `active` only adds the fill, so the heart keeps its size
 * when it is toggled. The star differs: it drops its stroke when active.
 */
export const CommunityLikeIcon = ({ color, size = 24, active = false }: ActiveIconProps) => (
  <Icon width={size} view={[24, 24]}>
    <Path
      d="M12 20.2C7.3 17 3.5 13.6 3.5 9.3c0-2.8 2.1-4.9 4.7-4.9 1.5 0 2.9.7 3.8 1.9.9-1.2 2.3-1.9 3.8-1.9 2.6 0 4.7 2.1 4.7 4.9 0 4.3-3.8 7.7-8.5 10.9z"
      stroke={color}
      fill={active ? color : 'none'}
      strokeWidth={1.2}
      {...ROUND_STROKE}
    />
  </Icon>
);

export const CommunityCommentIcon = ({ color, size = 24 }: CommunityIconProps) => (
  <Icon width={size} view={[24, 24]}>
    <Path
      d="M12 4.2c-4.9 0-8.6 3.1-8.6 7.2 0 2.3 1.2 4.3 3.1 5.6l-.7 2.7c-.1.5.4.9.8.6l3.3-2c.7.1 1.4.2 2.1.2 4.9 0 8.6-3.1 8.6-7.1s-3.7-7.2-8.6-7.2z"
      stroke={color}
      strokeWidth={1.2}
      {...ROUND_STROKE}
    />
  </Icon>
);

/** A star icon for the button that adds a post to the favourites. */
export const CommunityCollectIcon = ({ color, size = 24, active = false }: ActiveIconProps) => (
  <Icon width={size} view={[24, 24]}>
    <Path
      d="M11 4.3a1.15 1.15 0 0 1 2 0l2 4c.2.3.5.6.9.6l4.4.7c.9.1 1.3 1.2.6 1.9l-3.1 3.1c-.3.3-.4.7-.3 1l.7 4.4c.1.9-.8 1.6-1.7 1.2l-4-2a1.2 1.2 0 0 0-1 0l-4 2c-.9.4-1.8-.3-1.7-1.2l.7-4.4c.1-.3 0-.7-.3-1l-3.1-3.1c-.7-.7-.3-1.8.6-1.9l4.4-.7c.4 0 .7-.3.9-.6z"
      stroke={active ? 'none' : color}
      fill={active ? color : 'none'}
      strokeWidth={1.2}
      {...ROUND_STROKE}
    />
  </Icon>
);

/**
 * This path is drawn in a 16-unit box, unlike the others here, so `view` must stay at 16 even if
 * `size` changes. At size 24, its stroke is 2 points thick.
 */
export const CommunitySparkleIcon = ({ color, size = 16 }: CommunityIconProps) => (
  <Icon width={size} view={[16, 16]}>
    <Path
      d="M8 1.8c.6 3.9 2.3 5.6 6.2 6.2-3.9.6-5.6 2.3-6.2 6.2-.6-3.9-2.3-5.6-6.2-6.2C5.7 7.4 7.4 5.7 8 1.8z"
      stroke={color}
      strokeWidth={1.33333}
      {...ROUND_STROKE}
    />
  </Icon>
);
