import { FIGMA_COLOR_TOKENS, type ColorScheme } from '@/ui/theme';

/** Returns the grey colours for the bubble of a text that the user has recalled. */
export function getRecalledTextBubbleStyle(colorScheme: ColorScheme) {
  const tokens = FIGMA_COLOR_TOKENS[colorScheme];
  return {
    backgroundColor: tokens.surfaceBottom60,
    borderColor: tokens.grey20,
    textColor: tokens.lineTertiary,
  };
}
