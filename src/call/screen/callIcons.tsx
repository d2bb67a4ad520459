import { Path, Rect } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';

interface CallIconProps {
  color: string;
  isOn: boolean;
}

const ICON_LINE_STYLE = { strokeWidth: 2, strokeLinecap: 'round' } as const;

export const MicrophoneIcon = ({ color, isOn }: CallIconProps) => (
  <Icon width={28} view={[28, 28]}>
    <Rect
      x={isOn ? 10 : 11}
      y={isOn ? 3.5 : 4.5}
      width={isOn ? 8 : 6}
      height={isOn ? 13.5 : 11.5}
      rx={isOn ? 4 : 3}
      fill={isOn ? color : undefined}
      stroke={isOn ? undefined : color}
      strokeWidth={2}
    />
    <Path
      d="M6.2 13.2a7.8 7.8 0 0 0 15.6 0M14 21v3.6M10.6 24.6h6.8"
      stroke={color}
      {...ICON_LINE_STYLE}
    />
    {isOn ? null : <Path d="M4.6 4.6l18.8 18.8" stroke={color} {...ICON_LINE_STYLE} />}
  </Icon>
);

export const SpeakerIcon = ({ color, isOn }: CallIconProps) => (
  <Icon width={28} view={[28, 28]}>
    <Path
      d="M4 11.3c0-.9.7-1.6 1.6-1.6h3.2l5.1-4.3c.8-.7 2.1-.1 2.1 1v15.2c0 1.1-1.3 1.7-2.1 1l-5.1-4.3H5.6c-.9 0-1.6-.7-1.6-1.6z"
      fill={color}
    />
    <Path
      d={
        isOn
          ? 'M19.2 10.4a5.4 5.4 0 0 1 0 7.2M22 7.4a9.8 9.8 0 0 1 0 13.2'
          : 'M19.7 11.3l5.4 5.4M25.1 11.3l-5.4 5.4'
      }
      stroke={color}
      {...ICON_LINE_STYLE}
    />
  </Icon>
);

export const HangUpIcon = () => (
  <Icon width={34} view={[34, 34]}>
    <Path
      d="M17 12.2c-4.3 0-8.3 1.1-11.3 3.2-1.5 1-1.9 2.8-1.4 4.5l.6 2c.4 1.2 1.6 1.9 2.8 1.6l3.5-.8c1-.2 1.7-1.1 1.8-2.1l.2-2.4c2.4-.8 5.2-.8 7.6 0l.2 2.4c.1 1 .8 1.9 1.8 2.1l3.5.8c1.2.3 2.4-.4 2.8-1.6l.6-2c.5-1.7.1-3.5-1.4-4.5-3-2.1-7-3.2-11.3-3.2z"
      fill="#fff"
    />
  </Icon>
);
