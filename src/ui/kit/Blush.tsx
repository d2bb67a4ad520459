import { rgbToRgba } from '../theme/colorFormats';
import { useTheme } from '../theme/useTheme';
import { Fade } from './Fade';

const HEIGHT = 300;
/** A dark page needs less of it. */
const STRENGTH = { light: 0.26, dark: 0.14 };

/** A breath of the theme's colour at the top of a page. Stands first in it, below everything else. */
export function Blush({ strength }: { strength?: number }) {
  const { colors, colorScheme } = useTheme();
  const alpha = strength ?? STRENGTH[colorScheme];
  return (
    <Fade
      colors={[rgbToRgba(colors.primary, alpha), rgbToRgba(colors.primary, 0)]}
      style={{ position: 'absolute', top: 0, left: 0, right: 0, height: HEIGHT }}
    />
  );
}
