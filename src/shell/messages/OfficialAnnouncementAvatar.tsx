import { Circle, G, LinearGradient, Path, Stop } from 'react-native-svg';
import { SvgDefinitions } from '@/ui/icons/art/SvgDefinitions';
import { Icon } from '@/ui/icons/Icon';

/** The avatar of the official announcements: a megaphone. */
export const OfficialAnnouncementAvatar = ({ size = 42 }: { size?: number }) => (
  <Icon width={size} view={[42, 42]}>
    <SvgDefinitions>
      <LinearGradient id="announcements" x1={0} y1={0} x2={0.5} y2={1}>
        <Stop offset={0} stopColor="#FFB77A" />
        <Stop offset={1} stopColor="#FF6F9E" />
      </LinearGradient>
    </SvgDefinitions>
    <Circle cx={21} cy={21} r={21} fill="url(#announcements)" />
    <G transform="rotate(-14 21 21)">
      <Path
        d="M14.2 24.8l1.7 6c.3 1.1 1.3 1.8 2.4 1.8 1.7 0 2.9-1.6 2.4-3.2l-1.3-4.6z"
        fill="#FFD3DF"
      />
      <Path
        d="M12.5 16.2h6.3l8.8-5.3c1.1-.7 2.6.1 2.6 1.5v17.2c0 1.4-1.5 2.2-2.6 1.5l-8.8-5.3h-6.3a3 3 0 0 1-3-3v-3.6a3 3 0 0 1 3-3z"
        fill="#FFFFFF"
      />
      <Path d="M18.8 16.2v9.6h-6.3a3 3 0 0 1-3-3v-3.6a3 3 0 0 1 3-3z" fill="#FFE6EC" />
      <Path
        d="M33 17.6c1.3 2.1 1.3 4.7 0 6.8"
        stroke="#FFFFFF"
        strokeWidth={2.2}
        strokeLinecap="round"
      />
    </G>
  </Icon>
);
