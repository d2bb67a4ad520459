import * as SystemUI from 'expo-system-ui';
import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { Appearance } from 'react-native';
import type { ColorSchemePreference } from '@/core/state';
import { setNavigationBarSigns } from '@/platform/navigation-bar';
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
    // What stands in the system's bars is light on a dark screen.
    const signs = scheme === 'dark' ? 'light' : 'dark';
    StatusBar.setStyle(signs);
    setNavigationBarSigns(signs);
  }, [surface, scheme]);
}
