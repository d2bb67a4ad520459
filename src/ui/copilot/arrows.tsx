/*
 * Builds the arrow icons of the tutorials from path data. One factory draws each of them as a
 * dashed, stroked line plus a filled triangle, so the shapes differ only in their size and their
 * two paths.
 */
import { Path } from 'react-native-svg';
import { Icon, type IconProps } from '../icons/Icon';

interface ArrowShape {
  width: number;
  height: number;
  line: string;
  head: string;
}

/** Creates a dashed arrow that points from the text of a tutorial to a control. */
const createArrowIcon = ({ width, height, line, head }: ArrowShape) =>
  function Arrow({ color, ...size }: IconProps) {
    const arrowColor = color ?? '#ffffff';
    // `size` is spread after the shape's own width and height, so a caller can replace them.
    // `view` keeps the shape's size, which is the coordinate space of both paths.
    return (
      <Icon width={width} height={height} {...size} view={[width, height]}>
        <Path
          d={line}
          stroke={arrowColor}
          strokeWidth={2}
          strokeLinecap="round"
          strokeDasharray="5 5"
        />
        <Path d={head} fill={arrowColor} />
      </Icon>
    );
  };

/**
 * The line ends at (34, 12), close to (34.75, 11.75), the middle of the head's back edge. Change
 * both paths together, or the head comes off the line.
 */
export const CopilotMomentArrow = createArrowIcon({
  width: 45,
  height: 94,
  line: 'M4 92C2 58 14 28 34 12',
  head: 'M44 2L40 16.5L29.5 7z',
});

export const CopilotCreateContactArrow = createArrowIcon({
  width: 60,
  height: 14,
  line: 'M2 11C16 5 32 4 46 6.5',
  head: 'M59 8L45 13L46.5 1z',
});

export const CopilotChatArrow = createArrowIcon({
  width: 81,
  height: 68,
  line: 'M79 66C46 62 22 42 12 15',
  head: 'M7 1L18 11.5L5.5 16z',
});

export const CopilotRoleEditorArrow = createArrowIcon({
  width: 81,
  height: 37,
  line: 'M2 33C30 38 58 32 70 13',
  head: 'M76 1L76.5 16L64 10.5z',
});
