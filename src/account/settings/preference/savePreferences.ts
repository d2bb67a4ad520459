import { sensorTrack } from '@/core/analytics';
import { updateConfig } from '@/core/profile';
import { configAtom, resetTodayBackgroundCount, store } from '@/core/state';
import type { ChatConfig } from '@/model';
import type { ChatPreferences } from './preferenceFields';

const track = (event: string, title: string, content: string) =>
  sensorTrack.click(event, { content_info: { title, content } });

function trackPreferenceChanges(stored: ChatPreferences, next: ChatPreferences): void {
  if (next.backgroundInterval !== stored.backgroundInterval) {
    track('set_time_click', 'started_by_role', String(next.backgroundInterval ?? 300));
  }
  if (next.waitTime !== stored.waitTime) {
    track('set_time_click', 'reply_delay', String(next.waitTime ?? 3));
  }
  if (next.backgroundMessageLimit !== stored.backgroundMessageLimit) {
    const limit = String(next.backgroundMessageLimit ?? 'unlimited');
    track('set_max_click', 'max_started_by_role', limit);
    resetTodayBackgroundCount();
  }
}

/**
 * Saves the preferences on the device, then on the server. Does not change other fields of the
 * configuration. Rejects if the server cannot store the preferences.
 */
export async function savePreferences(preferences: ChatPreferences): Promise<void> {
  const stored = store.get(configAtom);
  trackPreferenceChanges(stored, preferences);
  // The cast is safe, because the preferences come from a complete configuration and lack no
  // required field.
  const next = { ...stored, ...preferences } as ChatConfig;
  store.set(configAtom, next);
  await updateConfig(next);
}
