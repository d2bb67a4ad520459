import { useCallback } from 'react';
import { useColorScheme } from 'react-native';
import { colorSchemePreferenceAtom, configAtom, useAtom } from '@/core/state';
import { normalizeColorSchemePreference } from './colorSchemePreference';
import {
  getThemeColors,
  getThemes,
  isThemeName,
  THEME_COLORS,
  type ColorScheme,
  type ThemeName,
} from './themes';

/**
 * Returns the user's theme and colour scheme, and functions that change them. Works without
 * `ThemeProvider`.
 */
export function useTheme() {
  const [config, setConfig] = useAtom(configAtom);
  const [storedPreference, setColorSchemePreference] = useAtom(colorSchemePreferenceAtom);
  const deviceScheme = useColorScheme();

  const colorSchemePreference = normalizeColorSchemePreference(storedPreference);
  const followedScheme = colorSchemePreference === 'system' ? deviceScheme : colorSchemePreference;
  const colorScheme: ColorScheme = followedScheme === 'dark' ? 'dark' : 'light';
  const currentTheme: ThemeName = isThemeName(config.currentTheme)
    ? config.currentTheme
    : 'default';

  const setTheme = useCallback(
    (name: ThemeName) => setConfig((current) => ({ ...current, currentTheme: name })),
    [setConfig],
  );
  const getColors = useCallback(
    (name: ThemeName = currentTheme) => getThemeColors(name, colorScheme),
    [currentTheme, colorScheme],
  );

  return {
    colorScheme,
    colorSchemePreference,
    currentTheme,
    themes: THEME_COLORS[colorScheme],
    themeEntries: getThemes(colorScheme),
    colors: getColors(),
    setColorSchemePreference,
    setTheme,
    getThemeColors: getColors,
  };
}
