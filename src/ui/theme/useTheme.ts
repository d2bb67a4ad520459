import { atom } from 'jotai';
import { useCallback } from 'react';
import { useColorScheme } from 'react-native';
import {
  atomStore,
  colorSchemePreferenceAtom,
  configAtom,
  useAtom,
  useAtomValue,
} from '@/core/state';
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
 * The theme's name from `configAtom`. A separate atom, so that other settings in `configAtom` do
 * not re-render every component that uses a colour.
 */
const currentThemeNameAtom = atom((get): ThemeName => {
  const { currentTheme } = get(configAtom);
  return isThemeName(currentTheme) ? currentTheme : 'default';
});

const setTheme = (name: ThemeName): void =>
  atomStore.set(configAtom, (config) => ({ ...config, currentTheme: name }));

/** Returns the current colours and the user's theme settings. Works without `ThemeProvider`. */
export function useTheme() {
  const currentTheme = useAtomValue(currentThemeNameAtom);
  const [storedPreference, setColorSchemePreference] = useAtom(colorSchemePreferenceAtom);
  const deviceScheme = useColorScheme();

  const colorSchemePreference = normalizeColorSchemePreference(storedPreference);
  const followedScheme = colorSchemePreference === 'system' ? deviceScheme : colorSchemePreference;
  const colorScheme: ColorScheme = followedScheme === 'dark' ? 'dark' : 'light';
  const getColorsOfTheme = useCallback(
    (name: ThemeName = currentTheme) => getThemeColors(name, colorScheme),
    [currentTheme, colorScheme],
  );

  return {
    colors: getColorsOfTheme(),
    colorScheme,

    /** "light", "dark", or "system" to follow the device. */
    colorSchemePreference,
    setColorSchemePreference,

    currentTheme,
    setTheme,
    /** The colours of all themes, by name. */
    themes: THEME_COLORS[colorScheme],
    /** All themes as a list, in the order in which the settings show them. */
    themeEntries: getThemes(colorScheme),
    /** Returns the colours of any theme, by default of the current one. */
    getThemeColors: getColorsOfTheme,
  };
}
