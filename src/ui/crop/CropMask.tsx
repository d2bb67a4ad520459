import Svg, { Path, Rect } from 'react-native-svg';
import { FIGMA_COLOR_TOKENS, rgbToHex, useTheme } from '@/ui/theme';
import type { CropFrame, Size } from './cropGeometry';

interface CropMaskProps {
  area: Size;
  frame: CropFrame;
  radius: number;
  /**
   * Style of the dashed line: its distance from the frame's edge, its opacity, and the lengths of
   * dashes and gaps.
   */
  outline: { inset: number; opacity: number; dashes: [number, number] };
}

function getRoundedRectanglePath({ x, y, width, height }: CropFrame, radius: number): string {
  const [right, bottom] = [x + width, y + height];
  const corner = (toX: number, toY: number) => `A${radius} ${radius} 0 0 1 ${toX} ${toY}`;
  return [
    `M${x + radius} ${y}H${right - radius}`,
    `${corner(right, y + radius)}V${bottom - radius}`,
    `${corner(right - radius, bottom)}H${x + radius}`,
    `${corner(x, bottom - radius)}V${y + radius}`,
    `${corner(x + radius, y)}Z`,
  ].join('');
}

/** Dims the image outside the crop frame, and draws a dashed line along the frame. */
export function CropMask({ area, frame, radius, outline }: CropMaskProps) {
  const { colors, colorScheme } = useTheme();
  if (frame.width === 0) return null;
  const { inset, opacity, dashes } = outline;
  return (
    <Svg width={area.width} height={area.height} fill="none" aria-hidden>
      <Path
        d={`M0 0H${area.width}V${area.height}H0Z${getRoundedRectanglePath(frame, radius)}`}
        fill={FIGMA_COLOR_TOKENS[colorScheme].surfaceBottom60}
        fillRule="evenodd"
      />
      <Rect
        x={frame.x + inset}
        y={frame.y + inset}
        width={frame.width - 2 * inset}
        height={frame.height - 2 * inset}
        rx={radius}
        stroke={rgbToHex(colors.text)}
        strokeOpacity={opacity}
        strokeWidth={1.5}
        strokeDasharray={dashes}
      />
    </Svg>
  );
}
