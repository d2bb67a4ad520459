import { G, Path } from 'react-native-svg';
import { Icon, type IconProps, type SquareIconProps } from '../Icon';
import { useMutedColor } from '../iconColors';
import { bar } from '../shapes';

/** A telephone handset icon for calls, in the composer's menu and in messages about calls. */
export function VoiceCallSvg({ color, size = 28 }: SquareIconProps) {
  const ink = useMutedColor(color);
  return (
    <Icon width={size} view={[26, 26]}>
      <G transform="translate(1.2 1.6)">
        <Path
          d="M6.1 3.4 8.3 3a1.9 1.9 0 0 1 2.1 1.2l1 2.6a1.9 1.9 0 0 1-.5 2.1L9.4 10.2c1 2 2.4 3.4 4.4 4.4l1.3-1.5a1.9 1.9 0 0 1 2.1-.5l2.6 1a1.9 1.9 0 0 1 1.2 2.1l-.4 2.2a2.4 2.4 0 0 1-2.5 2C10.6 19.5 4.5 13.4 4.1 5.9a2.4 2.4 0 0 1 2-2.5z"
          fill={ink}
          stroke={ink}
          strokeWidth={1.6}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </G>
    </Icon>
  );
}

/** An icon with a framed landscape, for the button that sends an image. */
export function Picture({ color, width = 29, height = 22 }: IconProps) {
  return (
    <Icon width={width} height={height} view={[27, 21]}>
      <Path
        d="M4 0h19a4 4 0 0 1 4 4v13a4 4 0 0 1-4 4H4a4 4 0 0 1-4-4V4a4 4 0 0 1 4-4zM7.7 4.2a2.4 2.4 0 1 0 0 4.8 2.4 2.4 0 0 0 0-4.8zM3.3 16.6a1 1 0 0 0 .9 1.4h18.7a1 1 0 0 0 .9-1.5l-5.5-8.6a1.3 1.3 0 0 0-2.2 0l-3.8 5.7-2.2-2.6a1.3 1.3 0 0 0-2 .1z"
        fill={useMutedColor(color)}
        fillRule="evenodd"
      />
    </Icon>
  );
}

const front =
  'M7.2 11.2h12.6a3.7 3.7 0 0 1 3.7 3.7v6a3.7 3.7 0 0 1-3.7 3.7h-8.3l-4 3.1c-.6.5-1.5 0-1.5-.8v-2.5a3.7 3.7 0 0 1-2.5-3.5v-6a3.7 3.7 0 0 1 3.7-3.7z' +
  bar(8.6, 16, 18.4, 16, 1.8) +
  bar(8.6, 20, 14.8, 20, 1.8);
const behind =
  'M9.3 9.3a3.7 3.7 0 0 1 3.6-4.1h11.9a3.7 3.7 0 0 1 3.7 3.7v6.7a3.7 3.7 0 0 1-3.1 3.6v-4.3a5.6 5.6 0 0 0-5.6-5.6z';

/** An icon with two speech bubbles, for the button that opens the community. */
export const CommunityMenuIcon = ({ color, size = 32 }: { color: string; size?: number }) => (
  <Icon width={size} view={[32, 32]}>
    <Path d={front} fill={color} fillRule="evenodd" />
    <Path d={behind} fill={color} />
  </Icon>
);
