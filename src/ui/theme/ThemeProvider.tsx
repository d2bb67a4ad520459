import './registerClassNames';
import './fixLineHeights';
import './trackKeyboardUse';
import { DarkTheme, DefaultTheme, ThemeProvider as NavigationThemeProvider } from 'expo-router';
import { vars } from 'nativewind';
import { createContext, useContext, useMemo, type ReactNode } from 'react';
import { View } from 'react-native';
import { rgbToHex } from './colorFormats';
import { getColorCssVariables } from './getColorCssVariables';
import type { ColorScheme, ThemeColors, ThemeName } from './themes';
import { useApplyColorsToSystemUi } from './useApplyColorsToSystemUi';
import { useTheme } from './useTheme';

interface ThemeContextValue {
  colorScheme: ColorScheme;
  currentTheme: ThemeName;
  setTheme: (name: ThemeName) => void;
  colors: ThemeColors;
}

const ThemeContext = createContext<ThemeContextValue | null>(null);

function getNavigationTheme(scheme: ColorScheme, colors: ThemeColors) {
  const base = scheme === 'dark' ? DarkTheme : DefaultTheme;
  return {
    ...base,
    colors: {
      ...base.colors,
      primary: rgbToHex(colors.primary),
      background: rgbToHex(colors.background),
      card: rgbToHex(colors.surface),
      text: rgbToHex(colors.text),
      border: rgbToHex(colors.border),
      notification: rgbToHex(colors.danger),
    },
  };
}

/** Provides the current colours to the app, the navigator and the system. Wraps the whole app. */
export function ThemeProvider({ children }: { children: ReactNode }) {
  const { colorScheme, colorSchemePreference, currentTheme, setTheme, colors } = useTheme();
  useApplyColorsToSystemUi(colorSchemePreference, colorScheme, colors);

  const context = useMemo(
    () => ({ colorScheme, currentTheme, setTheme, colors }),
    [colorScheme, currentTheme, setTheme, colors],
  );
  const navigation = useMemo(() => getNavigationTheme(colorScheme, colors), [colorScheme, colors]);
  const variables = useMemo(() => vars(getColorCssVariables(colors)), [colors]);

  return (
    <ThemeContext.Provider value={context}>
      <NavigationThemeProvider value={navigation}>
        <View style={variables} className="flex-1 bg-background">
          {children}
        </View>
      </NavigationThemeProvider>
    </ThemeContext.Provider>
  );
}

export function useThemeContext(): ThemeContextValue {
  const context = useContext(ThemeContext);
  if (!context) throw new Error('useThemeContext must be used within ThemeProvider');
  return context;
}
