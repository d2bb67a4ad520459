import { sensorTrack } from '@/core/analytics';
import { updateConfig } from '@/core/profile';
import { configAtom, DEFAULT_CHAT_CONFIG, resetTodayBackgroundCount, store } from '@/core/state';
import type { ChatConfig } from '@/model';
import type { ChatPreferences } from './preferenceFields';

const track = (event: string, title: string, content: string) =>
  sensorTrack.click(event, { content_info: { title, content } });

function trackPreferenceChanges(stored: ChatPreferences, next: ChatPreferences): void {
  if (next.backgroundInterval !== stored.backgroundInterval) {
    track(
      'set_time_click',
      'started_by_role',
      String(next.backgroundInterval ?? DEFAULT_CHAT_CONFIG.backgroundInterval),
    );
  }
  if (next.waitTime !== stored.waitTime) {
    track('set_time_click', 'reply_delay', String(next.waitTime ?? DEFAULT_CHAT_CONFIG.waitTime));
  }
  if (next.backgroundMessageLimit !== stored.backgroundMessageLimit) {
    const limit = String(next.backgroundMessageLimit ?? 'unlimited');
    track('set_max_click', 'max_started_by_role', limit);
  }
}

/**
 * Saves the chat configuration on the device, then on the server. Rejects if the server cannot
 * store the configuration. In that case, the device keeps the changes, and the next save uploads
 * them.
 */
export async function saveChatConfig(config: ChatConfig): Promise<void> {
  store.set(configAtom, config);
  await updateConfig(config);
}

/**
 * Saves the preferences on the device and on the server. Keeps all other fields of the chat
 * configuration.
 */
export async function savePreferences(preferences: ChatPreferences): Promise<void> {
  const stored = store.get(configAtom);
  trackPreferenceChanges(stored, preferences);
  // Messages from earlier today do not count towards the new daily limit, so reset today's count.
  const isLimitChanged = preferences.backgroundMessageLimit !== stored.backgroundMessageLimit;
  if (isLimitChanged) resetTodayBackgroundCount();
  // The cast is safe, because the preferences come from a complete configuration and lack no
  // required field.
  await saveChatConfig({ ...stored, ...preferences } as ChatConfig);
}
