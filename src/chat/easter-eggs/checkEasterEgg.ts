import { sensorTrack, type TrackProperties } from '@/core/analytics';
import { EASTER_EGG_CONFIG, getActiveEasterEggConfig, type EasterEggConfig } from './easterEggs';
import { clearEasterEggStorage } from './greetingCache';

/**
 * Calls `onTrigger` if the sent text contains the greeting of a current festival. Clears the cached
 * audio when no festival is on.
 */
export function checkEasterEgg(
  text: string,
  onTrigger?: (config: EasterEggConfig) => void,
  trackContext?: TrackProperties,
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
