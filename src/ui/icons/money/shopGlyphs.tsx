import { Path, Rect } from 'react-native-svg';
import { Icon, type IconProps, type SquareIconProps } from '../Icon';
import { useMutedColor } from '../iconColors';

const STROKE_PROPS = { strokeWidth: 1.6, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

export const Minus = ({ disabled = false }: { disabled?: boolean }) => (
  <Icon width={16} view={[16, 16]}>
    <Path d="M3 8h10" stroke={useMutedColor(disabled ? '#CBCBCB' : null)} {...STROKE_PROPS} />
  </Icon>
);

export const Plus = () => (
  <Icon width={16} view={[16, 16]}>
    <Path d="M3 8h10M8 3v10" stroke={useMutedColor()} {...STROKE_PROPS} />
  </Icon>
);

export const Copy = ({ color, width = 15, height = 17 }: IconProps) => (
  <Icon width={width} height={height} view={[17, 20]}>
    <Path
      d="M5 4.5V3A1.8 1.8 0 0 1 6.8 1.2H11L15.8 6V13A1.8 1.8 0 0 1 14 14.8H12.5M11 1.2V6H15.8M3 5.2H10.4A1.8 1.8 0 0 1 12.2 7V17A1.8 1.8 0 0 1 10.4 18.8H3A1.8 1.8 0 0 1 1.2 17V7A1.8 1.8 0 0 1 3 5.2Z"
      stroke={color ?? '#ffffff'}
      {...STROKE_PROPS}
      strokeWidth={1.9}
    />
  </Icon>
);

export function PlayPauseIcon({
  isPlaying,
  color,
  size = 14,
}: SquareIconProps & { isPlaying: boolean }) {
  const fill = useMutedColor(color);
  return (
    <Icon width={size} view={[14, 14]}>
      {isPlaying ? (
        <>
          <Rect x={2} y={1} width={3} height={12} rx={1.5} fill={fill} />
          <Rect x={9} y={1} width={3} height={12} rx={1.5} fill={fill} />
        </>
      ) : (
        <Path
          d="M3.4 2.4c0-.9.9-1.4 1.7-1L12 5.9a1.3 1.3 0 0 1 0 2.2l-6.9 4.5c-.8.4-1.7-.1-1.7-1z"
          fill={fill}
        />
      )}
    </Icon>
  );
}
