import { useLayoutEffect } from 'react';
import type { ColorSchemePreference } from '@/core/state';
import { rgbToHex } from './colorFormats';
import { getColorCssVariables } from './getColorCssVariables';
import type { ColorScheme, ThemeColors } from './themes';

function getThemeColorTag(): HTMLMetaElement {
  const existing = document.querySelector<HTMLMetaElement>('meta[name="theme-color"]');
  if (existing) return existing;
  const tag = document.createElement('meta');
  tag.name = 'theme-color';
  return document.head.appendChild(tag);
}

/**
 * Applies the colours to the web page around the app. The CSS variables are set on the page's root
 * element, because modals are rendered outside the app's element.
 */
export function useApplyColorsToSystemUi(
  _preference: ColorSchemePreference,
  scheme: ColorScheme,
  colors: ThemeColors,
) {
  useLayoutEffect(() => {
    const page = document.documentElement;
    page.classList.toggle('dark', scheme === 'dark');
    page.classList.toggle('light', scheme === 'light');
    page.style.colorScheme = scheme;
    for (const [name, value] of Object.entries(getColorCssVariables(colors))) {
      page.style.setProperty(name, value);
    }
    getThemeColorTag().content = rgbToHex(colors.surface);
  }, [scheme, colors]);
}
