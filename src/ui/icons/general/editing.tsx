import { Circle, G, Path } from 'react-native-svg';
import { Icon, type IconProps, type SquareIconProps } from '../Icon';
import { useMutedColor, usePrimaryColor } from '../iconColors';

/** An icon with a square and a pen, for edit buttons. */
export function Edit({ color, size = 16 }: SquareIconProps) {
  return (
    <Icon width={size} view={[16, 16]}>
      <G stroke={useMutedColor(color)} strokeWidth={1.5} strokeLinecap="round">
        <Path
          d="M8 2.75H4.75a2 2 0 0 0-2 2v6.5a2 2 0 0 0 2 2h6.5a2 2 0 0 0 2-2V8"
          strokeLinejoin="round"
        />
        <Path d="M8 8L13.25 2.75" />
      </G>
    </Icon>
  );
}

export function WriteIcon({ color, width = 13, height = 13 }: IconProps) {
  return (
    <Icon width={width} height={height} view={[13, 13]}>
      <Path
        d="M7.3 3.2l2.5 2.5-5.6 5.6a1.5 1.5 0 0 1-.8.42l-1.65.28a.6.6 0 0 1-.7-.7l.28-1.65a1.5 1.5 0 0 1 .42-.8zM8.2 2.3l.85-.85a1.77 1.77 0 0 1 2.5 2.5l-.85.85z"
        fill={usePrimaryColor(color)}
      />
    </Icon>
  );
}

/** An icon with a person and a pencil, for the editor that shows all details of a role. */
export function ProCreateIcon({ color, size = 24 }: SquareIconProps) {
  return (
    <Icon width={size} view={[24, 24]}>
      <G stroke={color ?? '#333333'} strokeWidth={2}>
        <Circle cx={10} cy={7.5} r={4} />
        <Path d="M3 20a7 7 0 0 1 8-6" strokeLinecap="round" />
        <Path
          d="M13.6 20.6l.5-2.7 4.9-4.9a1.55 1.55 0 0 1 2.2 2.2l-4.9 4.9z"
          strokeWidth={1.8}
          strokeLinejoin="round"
        />
      </G>
    </Icon>
  );
}
