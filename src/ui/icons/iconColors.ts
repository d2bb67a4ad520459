import { rgbToHex, useTheme } from '../theme';

type ThemeColor = 'primary' | 'text' | 'textMuted' | 'danger';

function useIconColor(token: ThemeColor, color?: string | null): string {
  const { colors } = useTheme();
  return color ?? rgbToHex(colors[token]);
}

export const usePrimaryColor = (color?: string | null) => useIconColor('primary', color);
export const useMutedColor = (color?: string | null) => useIconColor('textMuted', color);
export const useDangerColor = (color?: string | null) => useIconColor('danger', color);
export const useTextColor = () => useIconColor('text');
