import { Circle, Path } from 'react-native-svg';
import { Coin } from '../art/Coin';
import { Icon } from '../Icon';

const ROUND_STROKE_PROPS = { strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/** A question mark in a circle, in the brown that the Mid-Autumn Festival campaign uses. */
export const MidAutumnHelp = ({ size = 16 }: { size?: number }) => (
  <Icon width={size} view={[16, 16]}>
    <Circle cx={8} cy={8} r={6.8} stroke="#8B5F50" strokeWidth={1.4} />
    <Path
      d="M6.2 6.4A1.85 1.85 0 1 1 8.6 8.2C8.1 8.4 8 8.7 8 9.2M8 11.3V11.4"
      stroke="#8B5F50"
      strokeWidth={1.4}
      {...ROUND_STROKE_PROPS}
    />
  </Icon>
);

/** A coin for the rewards of the Mid-Autumn Festival. */
export const MidAutumnCoin = () => <Coin size={16} />;

/** A check mark for rewards that the user has claimed. */
export const MidAutumnChecked = () => (
  <Icon width={15} view={[15, 15]}>
    <Path d="M2.5 8L6 11.5L12.5 4" stroke="#ABF495" strokeWidth={2.6} {...ROUND_STROKE_PROPS} />
  </Icon>
);
