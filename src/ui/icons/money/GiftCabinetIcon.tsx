import { Path, Rect } from 'react-native-svg';
import { Icon } from '../Icon';

/** An icon with a gift box and a speech bubble, for the button that opens the gift cabinet. */
export const GiftCabinetIcon = () => (
  <Icon width={37} height={32} view={[37, 32]}>
    <Path d="M4 17.5h21v9.5a3.5 3.5 0 0 1-3.5 3.5h-14A3.5 3.5 0 0 1 4 27z" fill="#FF7FA9" />
    <Rect x={2} y={12} width={25} height={7} rx={2.5} fill="#FFB0CA" />
    <Path d="M12.2 12h4.6v18.5h-4.6z" fill="#FDCC5B" />
    <Path
      d="M14.5 12.4c-1.6-4.6-5.6-6.5-7.6-4.6-1.9 1.9.6 5 7.6 4.6zM14.5 12.4c1.6-4.6 5.6-6.5 7.6-4.6 1.9 1.9-.6 5-7.6 4.6z"
      fill="#FDCC5B"
      stroke="#EC9A2C"
      strokeWidth={1}
      strokeLinejoin="round"
    />
    <Path
      d="M25 1.5h4.5a7 7 0 0 1 0 14h-2.2L23.8 18c-.5.4-1.1 0-1-.6l.5-2.6A7 7 0 0 1 25 1.5z"
      fill="#ffffff"
    />
    <Path
      d="M27.3 12.2c-3-2-4.3-3.5-4.3-5.2a2.3 2.3 0 0 1 4.3-1.1A2.3 2.3 0 0 1 31.6 7c0 1.7-1.3 3.2-4.3 5.2z"
      fill="#FF6F9E"
    />
  </Icon>
);
