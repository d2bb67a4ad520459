import { loadAsync } from 'expo-font';
import { logger } from '@/core/diagnostics';

const quicksand = require('../../../assets/fonts/Quicksand-Bold.ttf') as number;

let loading: Promise<void> | undefined;

/** Loads the app's fonts once. Never rejects: without them, texts appear in the system's font. */
export const loadFonts = (): Promise<void> => (loading ??= loadAllFonts());

async function loadAllFonts(): Promise<void> {
  try {
    await loadAsync({
      SpaceMono: require('../../../assets/fonts/SpaceMono-Regular.ttf') as number,
      Quicksand: quicksand,
      // The licences of these two fonts do not allow shipping them, so a similar font replaces
      // them.
      JingNanBoBo: quicksand,
      ChillReunion: quicksand,
    });
  } catch (error) {
    logger.warning('[fonts] Loading failed:', error);
  }
}
