import { Circle, Path, Rect } from 'react-native-svg';
import { Icon } from '../Icon';

/**
 * A musical note on a pink tile, shown next to the number of voices that the user can still create.
 */
export const RemainingVoicesIcon = () => (
  <Icon width={16} view={[16, 16]}>
    <Rect width={16} height={16} rx={5} fill="#FF9CBE" />
    <Path d="M6.4 11V4.7L11.3 3.8V10" stroke="#ffffff" strokeWidth={1.4} strokeLinejoin="round" />
    <Circle cx={5.2} cy={11} r={1.7} fill="#ffffff" />
    <Circle cx={10.1} cy={10} r={1.7} fill="#ffffff" />
  </Icon>
);

/**
 * A telephone handset on a pink tile, shown next to the number of call minutes that the user has
 * left.
 */
export const RemainingCallMinutesIcon = () => (
  <Icon width={16} view={[16, 16]}>
    <Rect width={16} height={16} rx={5} fill="#FF9CBE" />
    <Path
      d="M5.3 3.7L6.6 3.5Q7 3.5 7.2 3.9L7.8 5.5Q7.9 5.9 7.6 6.2L6.9 6.9Q7.7 8.4 9.1 9.1L9.8 8.4Q10.1 8.1 10.5 8.2L12.1 8.8Q12.5 9 12.5 9.4L12.3 10.7Q12 12.4 10.4 12.3Q4.2 11.5 3.7 5.6Q3.7 4 5.3 3.7Z"
      fill="#ffffff"
    />
  </Icon>
);
