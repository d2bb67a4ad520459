import * as SystemUI from 'expo-system-ui';
import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { Appearance } from 'react-native';
import type { ColorSchemePreference } from '@/core/state';
import { rgbToHex } from './colorFormats';
import type { ColorScheme, ThemeColors } from './themes';

/** Lets the system around the app follow its colours: menus, keyboard, bars, root background. */
export function useSystemAppearance(
  preference: ColorSchemePreference,
  scheme: ColorScheme,
  colors: ThemeColors,
) {
  useEffect(() => {
    Appearance.setColorScheme(preference === 'system' ? 'unspecified' : preference);
  }, [preference]);

  const surface = rgbToHex(colors.surface);
  useEffect(() => {
    void SystemUI.setBackgroundColorAsync(surface);
    // The bar's style names its text, which is light on a dark screen.
    StatusBar.setStyle(scheme === 'dark' ? 'light' : 'dark');
  }, [surface, scheme]);
}
