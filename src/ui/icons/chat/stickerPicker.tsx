import { Path } from 'react-native-svg';
import { Icon, type SquareIconProps } from '../Icon';
import { useMutedColor, useTextColor } from '../iconColors';

const STROKE_PROPS = { strokeWidth: 1.7, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

const createIcon = (lines: string) =>
  function StickerTabIcon({ color, size = 24 }: SquareIconProps) {
    const textColor = useTextColor();
    return (
      <Icon width={size} view={[24, 24]}>
        <Path d={lines} stroke={color ?? textColor} {...STROKE_PROPS} />
      </Icon>
    );
  };

/** A heart icon for the tab with the user's own stickers. */
export const StickerHeartIcon = createIcon(
  'M12 19.5S4 15 4 9.3A4.3 4.3 0 0 1 12 7a4.3 4.3 0 0 1 8 2.3C20 15 12 19.5 12 19.5z',
);

export const StickerStoreIcon = createIcon(
  'M5 11v6.5A2 2 0 0 0 7 19.5h10a2 2 0 0 0 2-2V11M4.5 4.5h15l1.5 4.2a2.9 2.9 0 0 1-5.8.3 3.1 3.1 0 0 1-6.3 0A2.9 2.9 0 0 1 3 8.7zM10 19.3v-4.1a1.2 1.2 0 0 1 1.2-1.2h1.6a1.2 1.2 0 0 1 1.2 1.2v4.1',
);

export function StickerAddIcon({ color, size = 28 }: SquareIconProps) {
  return (
    <Icon width={size} view={[28, 28]}>
      <Path
        d="M14 5v18M5 14h18"
        stroke={useMutedColor(color)}
        strokeWidth={2}
        strokeLinecap="round"
      />
    </Icon>
  );
}
