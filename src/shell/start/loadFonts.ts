import { loadAsync } from 'expo-font';
import { logger } from '@/core/diagnostics';

const quicksand = require('../../../assets/fonts/Quicksand-Bold.ttf') as number;

/** Texts show in the system's font until these are there. */
export async function loadFonts(): Promise<void> {
  try {
    await loadAsync({
      SpaceMono: require('../../../assets/fonts/SpaceMono-Regular.ttf') as number,
      Quicksand: quicksand,
      // The two display fonts are not free to ship; this one is as round.
      JingNanBoBo: quicksand,
      ChillReunion: quicksand,
    });
  } catch (error) {
    logger.warning('[fonts] Loading failed:', error);
  }
}
