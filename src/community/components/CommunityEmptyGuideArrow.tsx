import { Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';

/** A dashed arrow that points up to the refresh button. */
export const CommunityEmptyGuideArrow = ({ color }: { color: string }) => (
  <Icon width={94} height={137} view={[94, 137]}>
    <Path
      d="M4 132c28 2 54-10 62-34 5-16-2-30-14-30-11 0-16 12-9 21 9 12 29 6 37-12 6-14 7-34 6-62"
      stroke={color}
      strokeWidth={1.5}
      strokeDasharray="4 4"
      strokeLinecap="round"
    />
    <Path d="M85.5 3.5 80 13.5h11z" fill={color} stroke={color} strokeLinejoin="round" />
  </Icon>
);
