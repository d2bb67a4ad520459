import { sensorTrack } from '@/core/analytics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { updateRole } from '@/core/state';
import type { Contact, ContactVoice } from '@/model';
import { toast } from '@/platform/toast';
import { showRoleChangeError, updateContactToServer } from '@/roles/contacts';
import { getVoiceMessageFrequency } from './voiceMessageFrequencies';

const trackVoiceSettingSave = (title: 'frequency' | 'type', content?: string) =>
  sensorTrack.click('edit_settings_click', { content_info: { title, content } });

/**
 * Whether the user still has to choose a voice. A role that never sends voice messages needs no
 * voice.
 */
const isRequiredVoiceMissing = (voice?: ContactVoice): boolean =>
  !voice?.voiceId && getVoiceMessageFrequency(voice) !== 'never';

/**
 * Saves the voice on the server, and then on this device. If the voice cannot be saved, shows the
 * reason and resolves to false. If the user signs out, resolves to false without a message. Never
 * rejects.
 */
export async function saveRoleVoice(
  { id, serverId }: Contact,
  voice: ContactVoice | undefined,
): Promise<boolean> {
  if (isRequiredVoiceMissing(voice)) {
    toast.error(i18n.t('请选择音色'), { id: 'select-voice-color' });
    return false;
  }
  // Report the choice before the request, because analytics counts failed attempts, too.
  trackVoiceSettingSave('frequency', voice?.frequency);
  trackVoiceSettingSave('type', voice?.voiceId);
  const signal = getSessionSignal();
  // `null` tells the server that the role has no voice.
  const result = await updateContactToServer({ serverId, updateInfo: { voice: voice ?? null } });
  if (signal.aborted) return false;
  if (result.success) {
    updateRole(id, { voice });
    return true;
  }
  showRoleChangeError(result.error, i18n.t('保存失败，请稍后重试'));
  return false;
}
