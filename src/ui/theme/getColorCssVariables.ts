import type { ThemeColors } from './themes';

/**
 * Colours that are available as class names. For example, `surfaceMuted` becomes
 * `bg-surface-muted`.
 */
const COLORS_WITH_CLASS_NAMES = [
  'background',
  'surface',
  'surfaceMuted',
  'surfaceInverse',
  'text',
  'textSecondary',
  'textMuted',
  'textInverse',
  'border',
  'tooltipBackground',
  'tooltipForeground',
  'formOptional',
  'primary',
  'success',
  'warning',
  'danger',
  'cancel',
  'info',
  'hit',
  'transfer',
  'online',
  'gold',
  'hintWarning',
  'hintHit',
  'hintTransfer',
  'hintConfirm',
  'hintOnline',
  'hintGold',
  'hintBlue',
  'bubbleSelf',
  'bubbleOther',
] as const satisfies readonly (keyof ThemeColors)[];

const toKebabCase = (name: string) =>
  name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);

export const getColorCssVariables = (colors: ThemeColors): Record<`--color-${string}`, string> =>
  Object.fromEntries(
    COLORS_WITH_CLASS_NAMES.map((field) => [`--color-${toKebabCase(field)}`, colors[field]]),
  );
