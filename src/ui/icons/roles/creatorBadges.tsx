import { Path } from 'react-native-svg';
import { Icon, type SquareIconProps } from '../Icon';
import { bar, getCirclePath } from '../shapes';

const createIcon = (shape: string) =>
  function CreatorBadge({ color, size = 12 }: SquareIconProps) {
    return (
      <Icon width={size} view={[12, 12]}>
        <Path d={shape} fill={color ?? '#FFFFFF'} fillRule="evenodd" />
      </Icon>
    );
  };

/** A speech bubble icon, shown next to the number of chats that a role has had. */
export const CreatorRolePlayIcon = createIcon(
  'M6 1.2c2.9 0 5 1.9 5 4.5s-2.1 4.5-5 4.5c-.5 0-1-.1-1.5-.2l-1.9.9c-.4.2-.8-.1-.7-.5l.2-1.6C1.4 8 1 6.9 1 5.7c0-2.6 2.1-4.5 5-4.5z' +
    getCirclePath(3.7, 5.75, 0.75) +
    getCirclePath(6, 5.75, 0.75) +
    getCirclePath(8.3, 5.75, 0.75),
);

/** A clock icon for roles that are being reviewed. */
export const CreatorRolePendingIcon = createIcon(
  getCirclePath(6, 6, 5) +
    'M5.4 3.5a.6.6 0 0 1 1.2 0v2.25l1.5 1.1a.6.6 0 0 1-.7 1L5.65 6.55A.6.6 0 0 1 5.4 6.05z',
);

/** An exclamation mark for roles that were rejected or hidden. */
export const CreatorRoleRejectedIcon = createIcon(
  getCirclePath(6, 6, 5) + bar(6, 3.6, 6, 6.4, 1.2) + getCirclePath(6, 8.5, 0.7),
);
