import { FIGMA_COLOR_TOKENS } from '@/ui/theme/palette';
import { rgbToHex, rgbToRgba, useTheme } from '@/ui/theme';

/** The colours that the search has beside those of the theme's classes. */
export function useSearchColors() {
  const { colorScheme, colors } = useTheme();
  const { surfaceBottom, surfaceBottom60, greyUnderline, greyPink } =
    FIGMA_COLOR_TOKENS[colorScheme];
  const isLight = colorScheme === 'light';
  return {
    isLight,
    text: rgbToHex(colors.text),
    muted: rgbToHex(colors.textMuted),
    /** Of words that can still be read. */
    hint: rgbToRgba(colors.text, 0.7),
    primary: rgbToHex(colors.primary),
    /** Of the field, the chips and a chosen row. */
    ground: isLight ? surfaceBottom : rgbToHex(colors.surfaceMuted),
    ring: surfaceBottom60,
    line: greyUnderline,
    giftGround: greyPink,
    /** The words that were found. */
    hit: isLight ? '#F25483' : rgbToHex(colors.primary),
  };
}
