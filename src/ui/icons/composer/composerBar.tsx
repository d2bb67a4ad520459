import type { ReactNode } from 'react';
import { Circle, G, Path } from 'react-native-svg';
import { Icon, type IconProps } from '../Icon';
import { useMutedColor } from '../iconColors';
import { getCirclePath } from '../shapes';

/**
 * Draws the circle that all icons of the composer have, and sets the stroke for the drawing within
 * the circle.
 */
function RingIcon({
  color,
  width = 32,
  height = 32,
  children,
}: IconProps & { children: (color: string) => ReactNode }) {
  const resolved = useMutedColor(color);
  return (
    <Icon width={width} height={height} view={[32, 32]}>
      <G stroke={resolved} strokeWidth={1.35} strokeLinecap="round" strokeLinejoin="round">
        <Circle cx={16} cy={16} r={12} />
        {children(resolved)}
      </G>
    </Icon>
  );
}

/** A sound wave icon for the button that switches to voice input. */
export const ChatBarVoiceIcon = (props: IconProps) => (
  <RingIcon {...props}>
    {(color) => (
      <>
        <Path d={getCirclePath(11.9, 16, 1.5)} fill={color} stroke="none" />
        <Path d="M14.9 12.6a4.8 4.8 0 0 1 0 6.8M17.8 9.8a8.8 8.8 0 0 1 0 12.4" />
      </>
    )}
  </RingIcon>
);

const keys = [12.2, 15.8]
  .flatMap((y) => [11.4, 16, 20.6].map((x) => getCirclePath(x, y, 1.1)))
  .join('');

/** A keyboard icon for the button that switches to text input. */
export const ChatBarTextIcon = (props: IconProps) => (
  <RingIcon {...props}>
    {(color) => (
      <>
        <Path d={keys} fill={color} fillRule="evenodd" stroke="none" />
        <Path d="M12.4 20H19.6" />
      </>
    )}
  </RingIcon>
);

const eyes = getCirclePath(12.2, 12.9, 1.25) + getCirclePath(19.8, 12.9, 1.25);

export const ChatBarSmileIcon = (props: IconProps) => (
  <RingIcon {...props}>
    {(color) => (
      <>
        <Path d={eyes} fill={color} fillRule="evenodd" stroke="none" />
        <Path d="M10.8 17.3H21.2a5.2 5.2 0 0 1-10.4 0z" />
      </>
    )}
  </RingIcon>
);

export const ChatBarAddIcon = (props: IconProps) => (
  <RingIcon {...props}>{() => <Path d="M11.2 16H20.8M16 11.2V20.8" />}</RingIcon>
);
