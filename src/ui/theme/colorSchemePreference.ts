import type { ColorSchemePreference } from '@/core/state';

type ThemeMode = 'light' | 'dark' | 'auto_light' | 'auto_dark';

export const normalizeColorSchemePreference = (value: unknown): ColorSchemePreference =>
  value === 'light' || value === 'dark' ? value : 'system';

/** What analytics reports: an explicit choice, or what the device's own setting gives. */
export function resolveThemeMode(preference: unknown, deviceScheme: unknown): ThemeMode {
  const normalized = normalizeColorSchemePreference(preference);
  if (normalized !== 'system') return normalized;
  return deviceScheme === 'dark' ? 'auto_dark' : 'auto_light';
}
