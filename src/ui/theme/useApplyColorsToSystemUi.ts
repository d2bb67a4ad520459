import * as SystemUI from 'expo-system-ui';
import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { Appearance } from 'react-native';
import type { ColorSchemePreference } from '@/core/state';
import { setNavigationBarButtonColor } from '@/platform/navigation-bar';
import { rgbToHex } from './colorFormats';
import type { ColorScheme, ThemeColors } from './themes';

/**
 * Applies the colours to the system: menus, the keyboard, the system bars and the window's
 * background.
 */
export function useApplyColorsToSystemUi(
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
    const iconStyle = scheme === 'dark' ? 'light' : 'dark';
    StatusBar.setStyle(iconStyle);
    setNavigationBarButtonColor(iconStyle);
  }, [surface, scheme]);
}
