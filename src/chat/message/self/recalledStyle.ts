import { FIGMA_COLOR_TOKENS, type ColorScheme } from '@/ui/theme';

/** A bubble that the user took back stays, greyed. */
export function getRecalledTextBubbleStyle(colorScheme: ColorScheme) {
  const tokens = FIGMA_COLOR_TOKENS[colorScheme];
  return {
    backgroundColor: tokens.surfaceBottom60,
    borderColor: tokens.grey20,
    textColor: tokens.lineTertiary,
  };
}
