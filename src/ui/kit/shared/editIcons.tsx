import { G, Path } from 'react-native-svg';
import { Icon, type IconProps } from '../../icons/Icon';
import { squareWithPencilPath } from '../../icons/squareWithPencilPath';
import { FIGMA_COLOR_TOKENS } from '../../theme/palette';
import { useTheme } from '../../theme/useTheme';

const useLineColor = () => FIGMA_COLOR_TOKENS[useTheme().colorScheme].linePrimary;

/** An icon with a square and a pencil, for edit buttons. */
export function Edit({ color, width = 20, height = 20 }: IconProps) {
  const lineColor = useLineColor();
  return (
    <Icon width={width} height={height} view={[20, 20]}>
      <Path d={squareWithPencilPath} fill={color ?? lineColor} />
    </Icon>
  );
}

/** An icon with a square and a pen, for round glass buttons that edit something. */
export function EditGlass({ size = 40 }: { size?: number }) {
  return (
    <Icon width={size} view={[40, 40]}>
      <G stroke={useLineColor()} strokeWidth={2} strokeLinecap="round">
        <Path
          d="M20 12.5H15.5a3 3 0 0 0-3 3v9a3 3 0 0 0 3 3h9a3 3 0 0 0 3-3V20"
          strokeLinejoin="round"
        />
        <Path d="M20 20L27.5 12.5" />
      </G>
    </Icon>
  );
}
