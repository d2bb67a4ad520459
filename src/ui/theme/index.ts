export { rgbToHex, rgbToRgba } from './colorFormats';
export { normalizeColorSchemePreference, resolveThemeMode } from './colorSchemePreference';
export { FIGMA_COLOR_TOKENS } from './palette';
export { ThemeProvider, useThemeContext } from './ThemeProvider';
export {
  getThemeColors,
  getThemes,
  SEMANTIC_COLOR_TOKENS,
  THEME_COLORS,
  type ColorScheme,
  type ThemeColors,
  type ThemeName,
} from './themes';
export { useTheme } from './useTheme';
