/*
 * Builds the styles that the captcha's card and its error view share. Most colours come from the
 * given theme, while the backdrop, the shadow and the retry label have fixed ones.
 */
import { StyleSheet } from 'react-native';
import { rgbToHex, rgbToRgba, type ThemeColors } from '@/ui/theme';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';

/**
 * Each call creates a new sheet, so callers memoize it by `colors`. The card's fixed height gives
 * its `flex: 1` content a space to fill. Its width is 96% up to 420: 384 in a 400-wide window, but
 * 420 in a 500-wide one. `closeButton` needs its `zIndex` because the captcha comes after it in
 * the card and would otherwise cover it.
 */
export const createCaptchaStyles = (colors: ThemeColors) =>
  StyleSheet.create({
    overlay: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: 'rgba(0, 0, 0, 0.5)',
    },
    card: {
      width: '96%',
      maxWidth: 420,
      height: 280,
      borderRadius: 16,
      overflow: 'hidden',
      backgroundColor: rgbToHex(colors.surface),
      shadowColor: '#000',
      shadowOffset: { width: 0, height: 4 },
      shadowOpacity: 0.25,
      shadowRadius: 12,
      elevation: 8,
    },
    closeButton: {
      position: 'absolute',
      top: 12,
      right: 12,
      zIndex: 1,
      width: 32,
      height: 32,
      borderRadius: 16,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: rgbToRgba(colors.text, 0.08),
    },
    errorView: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12, padding: 20 },
    errorTitle: {
      fontSize: scaleFontSizeInBrowsers(16),
      fontWeight: '600',
      color: rgbToHex(colors.text),
    },
    errorText: {
      fontSize: scaleFontSizeInBrowsers(13),
      textAlign: 'center',
      color: rgbToHex(colors.textMuted),
    },
    retryButton: {
      minHeight: 44,
      justifyContent: 'center',
      paddingHorizontal: 24,
      borderRadius: 20,
      backgroundColor: rgbToHex(colors.info),
    },
    retryLabel: { fontSize: scaleFontSizeInBrowsers(14), fontWeight: '500', color: '#fff' },
  });
