import { sensorTrack } from '@/core/analytics';
import { updateConfig } from '@/core/profile';
import {
  atomStore,
  configAtom,
  DEFAULT_CHAT_CONFIG,
  resetTodayBackgroundCount,
} from '@/core/state';
import type { ChatConfig } from '@/model';
import type { ChatPreferences } from './preferenceFields';

/**
 * The preferences whose changes are reported to analytics. If a preference has no value,
 * `unsetValue` is reported instead.
 */
const TRACKED_PREFERENCES = [
  {
    field: 'backgroundInterval',
    event: 'set_time_click',
    title: 'started_by_role',
    unsetValue: DEFAULT_CHAT_CONFIG.backgroundInterval,
  },
  {
    field: 'waitTime',
    event: 'set_time_click',
    title: 'reply_delay',
    unsetValue: DEFAULT_CHAT_CONFIG.waitTime,
  },
  {
    field: 'backgroundMessageLimit',
    event: 'set_max_click',
    title: 'max_started_by_role',
    unsetValue: 'unlimited',
  },
] as const;

function trackPreferenceChanges(stored: ChatPreferences, next: ChatPreferences): void {
  for (const { field, event, title, unsetValue } of TRACKED_PREFERENCES) {
    if (next[field] === stored[field]) continue;
    const content = String(next[field] ?? unsetValue);
    sensorTrack.click(event, { content_info: { title, content } });
  }
}

/**
 * Saves the chat configuration on the device, then on the server. Rejects if the server cannot
 * store the configuration. In that case, the device keeps the changes, and the next save uploads
 * them.
 */
export async function storeAndUploadConfig(config: ChatConfig): Promise<void> {
  atomStore.set(configAtom, config);
  await updateConfig(config);
}

/**
 * Saves the preferences on the device and on the server. Keeps all other fields of the chat
 * configuration.
 */
export async function saveGlobalChatPreferences(preferences: ChatPreferences): Promise<void> {
  const stored = atomStore.get(configAtom);
  trackPreferenceChanges(stored, preferences);
  // Messages from earlier today do not count towards the new daily limit, so reset today's count.
  const isLimitChanged = preferences.backgroundMessageLimit !== stored.backgroundMessageLimit;
  if (isLimitChanged) resetTodayBackgroundCount();
  await storeAndUploadConfig({ ...stored, ...preferences });
}
