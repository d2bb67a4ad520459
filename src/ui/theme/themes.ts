import { hexToRgb } from './colorFormats';
import { FIGMA_COLOR_TOKENS } from './palette';

export type ColorScheme = 'light' | 'dark';
export type ThemeName = 'default' | 'blue' | 'purple' | 'rose';

const { brand, hint, light, dark } = FIGMA_COLOR_TOKENS;

/** Colours that differ between the light and the dark scheme. */
export const SEMANTIC_COLOR_TOKENS = {
  light: {
    background: '#F8F8F8',
    surface: light.surfaceUp,
    surfaceMuted: '#F8F8F8',
    surfaceInverse: dark.surfaceUp,
    text: light.linePrimary,
    textSecondary: light.lineTertiary,
    textMuted: light.lineTertiary,
    textInverse: dark.linePrimary,
    border: '#F5F5F5',
    actionIcon: light.lineTertiary,
    tabBarBackground: '#FFFFFF',
    chatBackground: light.surfaceBottom,
    menuBackground: dark.surfaceUp,
    menuForeground: dark.linePrimary,
    tooltipBackground: '#D8D8D8',
    tooltipForeground: light.linePrimary,
    formOptional: '#FFAFC3',
  },
  dark: {
    background: dark.surfaceBottom,
    surface: dark.surfaceUp,
    surfaceMuted: '#303030',
    surfaceInverse: dark.surfaceUp,
    text: dark.linePrimary,
    textSecondary: dark.lineSecondary,
    textMuted: dark.lineTertiary,
    textInverse: dark.linePrimary,
    border: '#272727',
    actionIcon: dark.lineSecondary,
    tabBarBackground: '#000000',
    chatBackground: dark.surfaceBottom,
    menuBackground: dark.lineSecondary,
    menuForeground: light.linePrimary,
    tooltipBackground: '#D8D8D8',
    tooltipForeground: light.linePrimary,
    formOptional: '#FFAFC3',
  },
} as const;

/** Colours that are the same in all themes and schemes. `warning` is orange, `danger` is red. */
const STATUS_COLORS = {
  success: hint.confirm,
  warning: hint.hit,
  danger: hint.warning,
  info: hint.blue,
  hit: hint.hit,
  transfer: hint.transfer,
  online: hint.online,
  gold: hint.gold,
  hintWarning: hint.warning,
  hintHit: hint.hit,
  hintTransfer: hint.transfer,
  hintConfirm: hint.confirm,
  hintOnline: hint.online,
  hintGold: hint.gold,
  hintBlue: hint.blue,
} as const;

type ColorField =
  | keyof (typeof SEMANTIC_COLOR_TOKENS)['light']
  | keyof typeof STATUS_COLORS
  | 'primary'
  | 'cancel'
  | 'bubbleSelf'
  | 'bubbleOther';

/**
 * Each colour is a string of its RGB values, such as `255 156 190`. `name` is a translation key.
 */
export type ThemeColors = Record<ColorField | 'name', string>;

const THEMES: Record<ThemeName, { name: string; primary: string }> = {
  default: { name: '樱', primary: brand.primary },
  blue: { name: '天', primary: hint.blue },
  purple: { name: '紫', primary: hint.blue },
  rose: { name: '玫', primary: brand.primary },
};

export const isThemeName = (name: unknown): name is ThemeName =>
  typeof name === 'string' && Object.hasOwn(THEMES, name);

function buildThemeColors(scheme: ColorScheme, theme: ThemeName): ThemeColors {
  const semantic = SEMANTIC_COLOR_TOKENS[scheme];
  const { name, primary } = THEMES[theme];
  const hexColors: Record<ColorField, string> = {
    ...semantic,
    ...STATUS_COLORS,
    primary,
    cancel: semantic.textMuted,
    bubbleSelf: primary,
    bubbleOther: scheme === 'light' ? semantic.surface : semantic.surfaceMuted,
  };
  const triples = Object.entries(hexColors).map(([field, hex]) => [field, hexToRgb(hex)]);
  return { ...Object.fromEntries(triples), name } as ThemeColors;
}

const buildAllThemeColors = (scheme: ColorScheme): Record<ThemeName, ThemeColors> => ({
  default: buildThemeColors(scheme, 'default'),
  blue: buildThemeColors(scheme, 'blue'),
  purple: buildThemeColors(scheme, 'purple'),
  rose: buildThemeColors(scheme, 'rose'),
});

export const THEME_COLORS: Record<ColorScheme, Record<ThemeName, ThemeColors>> = {
  light: buildAllThemeColors('light'),
  dark: buildAllThemeColors('dark'),
};

export const getThemeColors = (name: ThemeName, scheme: ColorScheme): ThemeColors =>
  THEME_COLORS[scheme][name];

export const getThemes = (scheme: ColorScheme) =>
  Object.entries(THEME_COLORS[scheme]) as [ThemeName, ThemeColors][];
