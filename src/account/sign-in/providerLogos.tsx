import { Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';

export const GoogleLogo = ({ color }: { color: string }) => (
  <Icon width={22} height={24} view={[24, 24]}>
    <Path
      d="M19 7.1A8.5 8.5 0 1 0 20.5 12H12.5"
      stroke={color}
      strokeWidth={3}
      strokeLinejoin="round"
    />
  </Icon>
);
