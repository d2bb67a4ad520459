import { Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';

/** A decorative arrow next to the name of a favourite's sender, not a share button. */
export const ArrowShareIcon = ({ color }: { color: string }) => (
  <Icon width={36} view={[36, 36]}>
    <Path
      d="M25.5 25.5L11 11M11 22V11h11"
      stroke={color}
      strokeWidth={3.6}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Icon>
);
