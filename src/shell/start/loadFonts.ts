import { loadAsync } from 'expo-font';
import { logger } from '@/core/diagnostics';

const quicksand = require('../../../assets/fonts/Quicksand-Bold.ttf') as number;

let loading: Promise<void> | undefined;

/** Texts show in the system's font where these are missing. */
export const loadFonts = (): Promise<void> => (loading ??= load());

async function load(): Promise<void> {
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
