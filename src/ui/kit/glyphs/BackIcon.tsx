import { Path } from 'react-native-svg';
import { Icon } from '../../icons/Icon';

interface GlyphProps {
  size: number;
  color: string;
}

export const BackIcon = ({ size, color }: GlyphProps) => (
  <Icon width={size} view={[24, 24]}>
    <Path
      d="M15 4.5 7.5 12l7.5 7.5"
      stroke={color}
      strokeWidth={2}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Icon>
);
