import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { EASTER_EGG_CONFIG, getActiveEasterEggConfig, type EasterEggConfig } from './easterEggs';
import { clearEasterEggStorage } from './greetingCache';

/**
 * Calls `onTrigger` if the text contains the greeting of the current festival. If there is no
 * festival at the moment, deletes the stored audio links of earlier greetings, which are no longer
 * needed.
 */
export function triggerMatchingEasterEgg(
  text: string,
  onTrigger?: (config: EasterEggConfig) => void,
  trackContext?: AnalyticsProperties,
): void {
  const config = getActiveEasterEggConfig(EASTER_EGG_CONFIG);
  if (!config) {
    clearEasterEggStorage();
  } else if (onTrigger && text.includes(config.content)) {
    onTrigger(config);
    sensorTrack.view('egg_motion_view', {
      ...trackContext,
      content_info: { type: config.trackInfo },
    });
  }
}
