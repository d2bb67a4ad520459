import { rgbToRgba } from '../theme/colorFormats';
import { useTheme } from '../theme/useTheme';
import { OverlayGradient } from './OverlayGradient';

const HEIGHT = 300;
/** On a dark page, the same strength would be too bright. */
const STRENGTH = { light: 0.26, dark: 0.14 };

/**
 * A gradient in the theme's colour at the top of a page. Render it first, so that it is behind the
 * content.
 */
export function PageTopGradient({ strength }: { strength?: number }) {
  const { colors, colorScheme } = useTheme();
  const alpha = strength ?? STRENGTH[colorScheme];
  return (
    <OverlayGradient
      colors={[rgbToRgba(colors.primary, alpha), rgbToRgba(colors.primary, 0)]}
      style={{ position: 'absolute', top: 0, left: 0, right: 0, height: HEIGHT }}
    />
  );
}
