import { rgbToRgba } from '../theme/colorFormats';
import { useTheme } from '../theme/useTheme';
import { OverlayGradient } from './OverlayGradient';

const GRADIENT_HEIGHT = 300;
/**
 * Opacity at the top of the gradient. Dark pages need a lower value, because the gradient looks
 * brighter on them.
 */
const DEFAULT_STRENGTH = { light: 0.26, dark: 0.14 };

/**
 * A gradient in the theme's colour at the top of a page. Render it first, so that it is behind the
 * content.
 */
export function PageTopGradient({ strength }: { strength?: number }) {
  const { colors, colorScheme } = useTheme();
  const alpha = strength ?? DEFAULT_STRENGTH[colorScheme];
  return (
    <OverlayGradient
      colors={[rgbToRgba(colors.primary, alpha), rgbToRgba(colors.primary, 0)]}
      style={{ position: 'absolute', top: 0, left: 0, right: 0, height: GRADIENT_HEIGHT }}
    />
  );
}
