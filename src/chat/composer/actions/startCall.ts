import { router } from 'expo-router';
import { Keyboard } from 'react-native';
import { i18n } from '@/core/i18n';
import { activeChatContactIdAtom, store } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { requestMicrophone } from '../voice/microphonePermission';

const REASON = 'ombrin 需要访问你的麦克风，以便正常使用语音通话功能';

function callOrChooseVoice(id: string, contact?: Contact): void {
  if (contact?.voice?.voiceId) {
    Keyboard.dismiss();
    router.push({ pathname: '/trtc/call', params: { id } });
  } else {
    toast.error(i18n.t('请先选择一个角色音色，才能使用语音通话哦'));
    router.push({ pathname: '/chat/voice', params: { id, autoStartCall: '1' } });
  }
}

/**
 * Calls a role from its chat. One that has no voice yet gets one first. Answers whether the user let
 * the app have the microphone.
 */
export async function startCall(contactId: string, contact?: Contact): Promise<boolean> {
  if (!(await requestMicrophone(REASON))) return false;
  // A browser's question can be answered from anywhere.
  if (store.get(activeChatContactIdAtom) === contactId) callOrChooseVoice(contactId, contact);
  return true;
}
