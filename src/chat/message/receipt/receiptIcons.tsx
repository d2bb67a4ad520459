import { Circle, Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';

interface ReceiptIconProps {
  color?: string;
}

const ROUND_STROKE = { strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/** A check mark in a circle. */
export const HollowIcon = ({ color = '#CBCBCB' }: ReceiptIconProps) => (
  <Icon width={9} view={[9, 9]}>
    <Circle cx={4.5} cy={4.5} r={4} stroke={color} strokeWidth={0.85} />
    <Path d="M2.8 4.6L4 5.8L6.3 3.4" stroke={color} strokeWidth={0.85} {...ROUND_STROKE} />
  </Icon>
);

/** A white check mark in a filled circle. */
export const FilledIcon = () => (
  <Icon width={11} view={[11, 11]}>
    <Circle cx={5.5} cy={5.5} r={5.5} fill="#FF9CBE" fillOpacity={0.8} />
    <Path d="M3.4 5.6L4.9 7.1L7.7 4.2" stroke="#ffffff" strokeWidth={0.765} {...ROUND_STROKE} />
  </Icon>
);

/** A double check mark, for messages that were read. */
export const EmbeddedCheckIcon = ({ color = '#9D9D9D' }: ReceiptIconProps) => (
  <Icon width={10} view={[10, 10]}>
    <Path
      d="M0.8 5.9L2.5 7.6L6.5 2.9M4.4 7.2L4.8 7.6L9.2 2.9"
      stroke={color}
      strokeOpacity={0.6}
      strokeWidth={1}
      {...ROUND_STROKE}
    />
  </Icon>
);

/** A small empty circle, for unread messages. */
export const EmbeddedUnreadIcon = ({ color = '#9D9D9D' }: ReceiptIconProps) => (
  <Icon width={7} view={[7, 7]}>
    <Circle cx={3.5} cy={3.5} r={2.5} stroke={color} strokeOpacity={0.6} />
  </Icon>
);
