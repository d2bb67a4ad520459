import { router } from 'expo-router';
import { Keyboard } from 'react-native';
import { i18n } from '@/core/i18n';
import { activeChatContactIdAtom, atomStore } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { requestMicrophonePermission } from '../voice/microphonePermission';

function startCallOrChooseVoice(id: string, contact?: Contact): void {
  if (contact?.voice?.voiceId) {
    Keyboard.dismiss();
    router.push({ pathname: '/trtc/call', params: { id } });
  } else {
    toast.error(i18n.t('请先选择一个角色音色，才能使用语音通话哦'));
    router.push({ pathname: '/chat/voice', params: { id, autoStartCall: '1' } });
  }
}

/**
 * Starts a voice call with a role. If the role has no voice yet, the user must choose a voice
 * first. Resolves to false if the app may not use the microphone.
 */
export async function startCallIfMicrophoneAllowed(
  contactId: string,
  contact?: Contact,
): Promise<boolean> {
  const isAllowed = await requestMicrophonePermission('call');
  if (!isAllowed) return false;
  // In browsers, users can open another chat while the permission request is visible, so check the
  // chat again.
  if (atomStore.get(activeChatContactIdAtom) === contactId)
    startCallOrChooseVoice(contactId, contact);
  return true;
}
