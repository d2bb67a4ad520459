import { loadAsync } from 'expo-font';
import { logger } from '@/core/diagnostics';

/** Texts show in the system's font until these are there. */
export async function loadFonts(): Promise<void> {
  try {
    await loadAsync({
      SpaceMono: require('../../../assets/fonts/SpaceMono-Regular.ttf') as number,
      Quicksand: require('../../../assets/fonts/Quicksand-Bold.ttf') as number,
    });
  } catch (error) {
    logger.warning('[fonts] Loading failed:', error);
  }
}
