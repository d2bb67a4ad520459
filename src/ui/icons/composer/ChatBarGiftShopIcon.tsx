import { Path } from 'react-native-svg';
import { Icon, type IconProps } from '../Icon';
import { useMutedColor } from '../iconColors';

const lid =
  'M6.2 10.9H25.8a1.7 1.7 0 0 1 1.7 1.7v1.6a1.7 1.7 0 0 1-1.7 1.7H6.2a1.7 1.7 0 0 1-1.7-1.7v-1.6a1.7 1.7 0 0 1 1.7-1.7z';
const box = 'M6.3 17.43H15V28.15H9.3a3 3 0 0 1-3-3zM17 17.43H25.7V25.15a3 3 0 0 1-3 3H17z';
const bow =
  'M16 10.9C15.6 6.6 13.6 3.9 11 3.9a3.3 3.3 0 0 0-3.3 3.3c0 2.2 1.7 3.7 4.5 3.7zM13.7 9.2C13.1 7.2 12.2 5.8 11 5.8a1.4 1.4 0 0 0-1.4 1.4c0 1.2 1 2 2.6 2z' +
  'M16 10.9C16.4 6.6 18.4 3.9 21 3.9a3.3 3.3 0 0 1 3.3 3.3c0 2.2-1.7 3.7-4.5 3.7zM18.3 9.2C18.9 7.2 19.8 5.8 21 5.8a1.4 1.4 0 0 1 1.4 1.4c0 1.2-1 2-2.6 2z';

export function ChatBarGiftShopIcon({ color, width = 32, height = 32 }: IconProps) {
  return (
    <Icon width={width} height={height} view={[32, 32]}>
      <Path d={lid + box + bow} fill={useMutedColor(color)} fillRule="evenodd" />
    </Icon>
  );
}
