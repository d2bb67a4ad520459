import { router } from 'expo-router';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';

/**
 * Returns whether the role has a voice. If not, shows a toast and opens the screen where the user
 * can choose a voice.
 */
export function hasVoiceOrOpenVoiceChoice(contact?: Contact): boolean {
  if (contact?.voice?.voiceId) return true;
  toast.error(i18n.t('请先选音色哦'), { id: 'select-voice-color' });
  router.navigate({ pathname: '/chat/voice', params: { id: contact?.id } });
  return false;
}
