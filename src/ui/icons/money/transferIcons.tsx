import { Circle, Ellipse, Path } from 'react-native-svg';
import { Icon, type IconProps } from '../Icon';

const ROUND_STROKE_PROPS = { strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

interface TransferSvgProps extends IconProps {
  /**
   * Colour of the arrows on the round icon. Pass the colour behind the icon to make the arrows look
   * cut out.
   */
  innerColor?: string;
}

/** An icon with two arrows on a disc, for money transfers. */
export const TransferSvg = ({
  color,
  innerColor = 'white',
  width = 28,
  height = 28,
}: TransferSvgProps) => (
  <Icon width={width} height={height} view={[28, 28]}>
    <Circle cx={14} cy={14} r={13} fill={color ?? '#BEBEBE'} />
    <Path
      d="M8 11.5h12l-3.4-3.4M20 16.5H8l3.4 3.4"
      stroke={innerColor}
      strokeWidth={2}
      {...ROUND_STROKE_PROPS}
    />
  </Icon>
);

/** A clock icon for transfers that have not been accepted yet. */
export const TransferDetailSvg = ({ color, width = 91, height = 71 }: IconProps) => {
  const stroke = color ?? '#3ABDFF';
  return (
    <Icon width={width} height={height} view={[91, 71]}>
      <Ellipse cx={45.5} cy={67} rx={22} ry={2.5} fill={stroke} fillOpacity={0.12} />
      <Circle cx={45.5} cy={32.5} r={27} fill={stroke} fillOpacity={0.08} />
      <Circle cx={45.5} cy={32.5} r={27} stroke={stroke} strokeOpacity={0.5} strokeWidth={5} />
      <Path
        d="M45.5 18v15.5l9.5 6"
        stroke={stroke}
        strokeOpacity={0.5}
        strokeWidth={5}
        {...ROUND_STROKE_PROPS}
      />
    </Icon>
  );
};

/** A backspace icon for the number pad on which users enter the amount of a transfer. */
export const TransferBtnSvg = ({ color, width = 25, height = 19 }: IconProps) => (
  <Icon width={width} height={height} view={[25, 19]}>
    <Path
      d="M8.7 1.5H21a2.5 2.5 0 0 1 2.5 2.5v11a2.5 2.5 0 0 1-2.5 2.5H8.7a2.5 2.5 0 0 1-1.9-.9L1.9 10.6a1.7 1.7 0 0 1 0-2.2L6.8 2.4a2.5 2.5 0 0 1 1.9-.9zM11.8 6.3l6.4 6.4M18.2 6.3l-6.4 6.4"
      stroke={color ?? '#000000'}
      strokeWidth={1.8}
      {...ROUND_STROKE_PROPS}
    />
  </Icon>
);
