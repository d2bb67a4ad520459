import { Circle, G, Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';

const AVATAR_BACKGROUND_COLOR = '#FF9CBE';

/** An icon that represents all members of a group: two people on a disc. */
export const EveryoneAvatar = ({ size = 36 }: { size?: number }) => (
  <Icon width={size} view={[40, 40]}>
    <Circle cx={20} cy={20} r={20} fill={AVATAR_BACKGROUND_COLOR} />
    <G fill="white">
      <Circle cx={14.6} cy={14.9} r={4.5} />
      <Path d="M6.6 27.4c0-4.9 3.5-7.8 8-7.8s8 2.9 8 7.8a1.9 1.9 0 0 1-1.9 1.9H8.5a1.9 1.9 0 0 1-1.9-1.9z" />
      <G stroke={AVATAR_BACKGROUND_COLOR} strokeWidth={1.5}>
        <Circle cx={24.8} cy={16.3} r={5.6} />
        <Path d="M15.3 30.6c0-5.5 4.1-8.9 9.5-8.9s9.5 3.4 9.5 8.9a2.1 2.1 0 0 1-2.1 2.1H17.4a2.1 2.1 0 0 1-2.1-2.1z" />
      </G>
    </G>
  </Icon>
);
