import { Circle, Ellipse, Path } from 'react-native-svg';
import { Icon, type IconProps } from '../Icon';
import { useMutedColor, usePrimaryColor } from '../iconColors';

const getCoinEdgePath = (y: number) =>
  `M.8 ${y}c0 1.4 2.5 2.4 5.7 2.4s5.7-1 5.7-2.4v1.7c0 1.4-2.5 2.4-5.7 2.4S.8 ${y + 3.1} .8 ${y + 1.7}z`;

/** An icon with a stack of coins, shown next to the price of opening a gift. */
export function CoinStackIcon({ color, width = 13, height = 12 }: IconProps) {
  const fill = color ?? '#FDCC5B';
  return (
    <Icon width={width} height={height} view={[13, 12]}>
      <Ellipse cx={6.5} cy={2.9} rx={5.7} ry={2.5} fill={fill} />
      <Path d={getCoinEdgePath(4.5) + getCoinEdgePath(7.4)} fill={fill} />
    </Icon>
  );
}

/** A plus icon on a disc, for the button that adds a gift to the cart. */
export function GiftAddIcon({ width = 32, height = 32 }: Omit<IconProps, 'color'>) {
  return (
    <Icon width={width} height={height} view={[32, 32]}>
      <Circle cx={16} cy={16} r={12} fill={useMutedColor()} fillOpacity={0.2} />
      <Path
        d="M11.2 16H20.8M16 11.2V20.8"
        stroke={usePrimaryColor()}
        strokeWidth={1.35}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Icon>
  );
}

/** A shopping bag icon on a disc, for the button that opens the cart. */
export function GiftCartIcon({ size = 80 }: { size?: number }) {
  return (
    <Icon width={size} height={(size * 70) / 80} view={[80, 70]}>
      <Circle cx={40} cy={35} r={32} fill="#FFAFC3" />
      <Path
        d="M33 29v-3.5a7 7 0 0 1 14 0V29"
        stroke="white"
        strokeWidth={3}
        strokeLinecap="round"
      />
      <Path
        d="M28.6 28h22.8a2.5 2.5 0 0 1 2.5 2.2l2.1 17.3a4.5 4.5 0 0 1-4.5 5H28.5a4.5 4.5 0 0 1-4.5-5l2.1-17.3a2.5 2.5 0 0 1 2.5-2.2zM33.2 35.8a1.5 1.5 0 0 1 3 0a3.8 3.8 0 0 0 7.6 0a1.5 1.5 0 0 1 3 0a6.8 6.8 0 0 1-13.6 0z"
        fill="white"
        fillRule="evenodd"
      />
    </Icon>
  );
}
