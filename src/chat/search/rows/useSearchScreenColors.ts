import { FIGMA_COLOR_TOKENS } from '@/ui/theme/palette';
import { rgbToHex, rgbToRgba, useTheme } from '@/ui/theme';

/** Returns the colours of the search screens that cannot be set with the theme's class names. */
export function useSearchScreenColors() {
  const { colorScheme, colors } = useTheme();
  const { surfaceBottom, surfaceBottom60, greyUnderline, greyPink } =
    FIGMA_COLOR_TOKENS[colorScheme];
  const isLight = colorScheme === 'light';
  return {
    isLight,
    text: rgbToHex(colors.text),
    muted: rgbToHex(colors.textMuted),
    /** The text colour of placeholders. */
    hint: rgbToRgba(colors.text, 0.7),
    primary: rgbToHex(colors.primary),
    /** The background colour of the search field, the buttons and the selected row. */
    background: isLight ? surfaceBottom : rgbToHex(colors.surfaceMuted),
    avatarBorder: surfaceBottom60,
    line: greyUnderline,
    giftBackground: greyPink,
    /** The text colour of highlighted matches. */
    highlight: isLight ? '#F25483' : rgbToHex(colors.primary),
  };
}
