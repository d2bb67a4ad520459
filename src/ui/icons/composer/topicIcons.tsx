import { Path } from 'react-native-svg';
import { Icon, type IconProps } from '../Icon';

/** An icon with two arrows to opposite corners, for the button that opens a topic. */
export function TopicArrowIcon({ color, width = 20, height = 20 }: IconProps) {
  return (
    <Icon width={width} height={height} view={[20, 20]}>
      <Path
        d="M11.6 8.4L15.8 4.2M11.9 4.2H15.8V8.1M8.4 11.6L4.2 15.8M4.2 11.9V15.8H8.1"
        stroke={color ?? '#703346'}
        strokeWidth={1.5}
        strokeLinecap="round"
        strokeLinejoin="round"
        opacity={0.5}
      />
    </Icon>
  );
}

export function TopicModalCloseIcon({ color, width = 24, height = 24 }: IconProps) {
  return (
    <Icon width={width} height={height} view={[24, 24]}>
      <Path
        d="M7 7L17 17M7 17L17 7"
        stroke={color ?? '#703346'}
        strokeWidth={2}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Icon>
  );
}
