import { Path } from 'react-native-svg';
import { Icon, type SquareIconProps } from '../Icon';
import { useDangerColor, useTextColor } from '../iconColors';

const STROKE_PROPS = { strokeWidth: 1.7, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

const pin =
  'M9 3.8h6M9.7 4l-.5 5.8-2.7 2.7c-.5.5-.2 1.3.5 1.3h10c.7 0 1-.8.5-1.3l-2.7-2.7L14.3 4M12 13.9v6.3';

/**
 * A drawing pin icon for the button that pins a chat. If the chat is pinned, the icon is crossed
 * out.
 */
export function PinIcon({
  color,
  size = 20,
  isCrossedOut,
}: SquareIconProps & { isCrossedOut?: boolean }) {
  const textColor = useTextColor();
  return (
    <Icon width={size} view={[24, 24]}>
      <Path
        d={isCrossedOut ? `${pin}M4.5 4.5l15 15` : pin}
        stroke={color ?? textColor}
        {...STROKE_PROPS}
      />
    </Icon>
  );
}

export function TrashIcon({ color, size = 20 }: SquareIconProps) {
  return (
    <Icon width={size} view={[24, 24]}>
      <Path
        d="M4.5 6.8h15M9.2 6.6V5.3c0-.8.6-1.4 1.4-1.4h2.8c.8 0 1.4.6 1.4 1.4v1.3M6.3 7l.8 11.3c.1 1 .9 1.8 1.9 1.8h6c1 0 1.8-.8 1.9-1.8L17.7 7M10.2 11v5M13.8 11v5"
        stroke={useDangerColor(color)}
        {...STROKE_PROPS}
      />
    </Icon>
  );
}
