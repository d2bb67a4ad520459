import { Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';

export const AppleLogo = () => (
  <Icon width={20} height={24} view={[20, 24]}>
    <Path
      fill="white"
      d="M16.4 12.7c0-2.6 2.1-3.8 2.2-3.9-1.2-1.8-3.1-2-3.7-2-1.6-.2-3.1.9-3.9.9s-2-.9-3.3-.9c-1.7 0-3.3 1-4.2 2.5-1.8 3.1-.5 7.7 1.3 10.2.9 1.3 1.9 2.7 3.2 2.6 1.3 0 1.8-.8 3.4-.8s2 .8 3.4.8c1.4 0 2.3-1.3 3.1-2.5 1-1.4 1.4-2.8 1.4-2.9 0 0-2.9-1.1-2.9-4zM13.8 5.1c.7-.9 1.2-2 1-3.2-1 0-2.2.7-3 1.6-.6.7-1.2 1.9-1 3 1.1.1 2.3-.6 3-1.4z"
    />
  </Icon>
);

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
