import type { ColorSchemePreference } from '@/core/state';

type AnalyticsColorScheme = 'light' | 'dark' | 'auto_light' | 'auto_dark';

export const normalizeColorSchemePreference = (value: unknown): ColorSchemePreference =>
  value === 'light' || value === 'dark' ? value : 'system';

/**
 * Returns the mode that is reported to analytics: the user's choice, or the device's scheme with
 * the prefix `auto_`.
 */
export function resolveThemeMode(preference: unknown, deviceScheme: unknown): AnalyticsColorScheme {
  const normalized = normalizeColorSchemePreference(preference);
  if (normalized !== 'system') return normalized;
  return deviceScheme === 'dark' ? 'auto_dark' : 'auto_light';
}
