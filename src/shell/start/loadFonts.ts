import { loadAsync } from 'expo-font';
import { logger } from '@/core/diagnostics';

const quicksandFont = require('../../../assets/fonts/Quicksand-Bold.ttf') as number;

let loading: Promise<void> | undefined;

/**
 * Loads the app's fonts once. Never rejects: if the fonts cannot be loaded, the app uses the system
 * font.
 */
export const loadFonts = (): Promise<void> => (loading ??= loadAllFonts());

async function loadAllFonts(): Promise<void> {
  try {
    await loadAsync({
      SpaceMono: require('../../../assets/fonts/SpaceMono-Regular.ttf') as number,
      Quicksand: quicksandFont,
      // The licences of these two fonts do not allow distribution with the app, so use a similar
      // font.
      JingNanBoBo: quicksandFont,
      ChillReunion: quicksandFont,
    });
  } catch (error) {
    logger.warning('[fonts] Loading failed:', error);
  }
}
