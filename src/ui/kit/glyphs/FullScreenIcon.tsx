import { Path } from 'react-native-svg';
import { Icon } from '../../icons/Icon';

interface GlyphProps {
  size: number;
  color: string;
}

export const FullScreenIcon = ({ size, color }: GlyphProps) => (
  <Icon width={size} view={[18, 18]}>
    <Path
      d="M11 2.5h4.5V7M15.5 2.5l-5 5M7 15.5H2.5V11M2.5 15.5l5-5"
      stroke={color}
      strokeWidth={1.5}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Icon>
);
