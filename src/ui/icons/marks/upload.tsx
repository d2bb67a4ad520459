import { Path } from 'react-native-svg';
import { Icon, type IconProps } from '../Icon';
import { useMutedColor } from '../iconColors';
import { bar, getCirclePath } from '../shapes';

const arrow =
  bar(12, 3.9, 12, 14.6, 1.8) + bar(12, 3.9, 7.8, 8.1, 1.8) + bar(12, 3.9, 16.2, 8.1, 1.8);
const tray =
  'M5.2 15.2V16.8a2.5 2.5 0 0 0 2.5 2.5H16.3a2.5 2.5 0 0 0 2.5-2.5V15.2a.9.9 0 0 1 1.8 0V16.8' +
  'a4.3 4.3 0 0 1-4.3 4.3H7.7a4.3 4.3 0 0 1-4.3-4.3V15.2a.9.9 0 0 1 1.8 0z';

export function UploadSvg() {
  return (
    <Icon width={24} view={[24, 24]}>
      <Path d={arrow + tray} fill={useMutedColor()} />
    </Icon>
  );
}

const camera =
  'M12.9 6.2a3 3 0 0 1 2.5-1.4h4.2a3 3 0 0 1 2.5 1.4l1 1.6a2 2 0 0 0 1.7.95H27a4.5 4.5 0 0 1 4.5 4.5' +
  'V26a4.5 4.5 0 0 1-4.5 4.5H8A4.5 4.5 0 0 1 3.5 26V13.25A4.5 4.5 0 0 1 8 8.75h2.2a2 2 0 0 0 1.7-.95z' +
  getCirclePath(17.5, 19.2, 6.6) +
  getCirclePath(17.5, 19.2, 4.2) +
  getCirclePath(26.7, 13.4, 1.4);

/** A camera icon for buttons that add an image. */
export function UploadAvatar({ color, width = 35, height = 36 }: IconProps) {
  return (
    <Icon width={width} height={height} view={[35, 36]}>
      <Path d={camera} fill={useMutedColor(color)} fillRule="evenodd" />
    </Icon>
  );
}
