import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import type { Contact, ContactVoice } from '@/model';
import { toast } from '@/platform/toast';
import { updateContactToServer } from '@/roles/contacts';
import { getFrequency } from './frequency';

const trackChoice = (title: string, content?: string) =>
  sensorTrack.click('edit_settings_click', { content_info: { title, content } });

/** Gives the role its voice on the server. True when that is done and it can have it here too. */
export async function saveVoice({ serverId }: Contact, voice?: ContactVoice): Promise<boolean> {
  if (!voice?.voiceId && getFrequency(voice) !== 'never') {
    toast.error(i18n.t('请选择音色'), { id: 'select-voice-color' });
    return false;
  }
  trackChoice('frequency', voice?.frequency);
  trackChoice('type', voice?.voiceId);
  const signal = getSessionSignal();
  const { success, hasDeletedOnServer, error } = await updateContactToServer({
    serverId,
    updateInfo: { voice: voice ?? null },
  });
  if (signal.aborted) return false;
  if (success) return true;
  const words = hasDeletedOnServer
    ? '当前角色已在其他设备删除，请重新创建角色'
    : '保存失败，请稍后重试';
  tellOnce(error, i18n.t(words));
  return false;
}
