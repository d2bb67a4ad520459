import { router } from 'expo-router';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';

/**
 * If the role has no voice, shows a toast and opens the screen where the user can choose a voice.
 * Returns whether the voice was missing.
 */
export function openVoiceChoiceIfNeeded(contact?: Contact): boolean {
  if (contact?.voice?.voiceId) return false;
  toast.error(i18n.t('请先选音色哦'), { id: 'select-voice-color' });
  router.navigate({ pathname: '/chat/voice', params: { id: contact?.id } });
  return true;
}
