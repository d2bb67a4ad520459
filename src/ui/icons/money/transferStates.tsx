import { Circle, Path } from 'react-native-svg';
import { Icon, type IconProps } from '../Icon';

const STROKE_PROPS = { strokeWidth: 2.2, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

interface TransferStateProps extends IconProps {
  size?: number;
}

const createIcon = (lines: string) =>
  function TransferState({ color, size = 34, width = size, height = width }: TransferStateProps) {
    const stroke = color ?? '#ffffff';
    return (
      <Icon width={width} height={height} view={[34, 34]}>
        <Circle cx={17} cy={17} r={14} stroke={stroke} {...STROKE_PROPS} />
        <Path d={lines} stroke={stroke} {...STROKE_PROPS} />
      </Icon>
    );
  };

/** An icon with two arrows, for pending transfers. */
export const PendingSvg = createIcon('M10.5 14.2h13l-3.6-3.6M23.5 19.8h-13l3.6 3.6');

/** A check mark for accepted transfers. */
export const ReceiveSvg = createIcon('M11 17.4l4.3 4.2 8-8.6');

/** An arrow that points back, for returned transfers. */
export const RejectSvg = createIcon('M14.4 11.2l-3.8 3.8 3.8 3.8M10.8 15h8.6a4 4 0 0 1 0 8h-4.6');
