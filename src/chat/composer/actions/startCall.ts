import { router } from 'expo-router';
import { Keyboard } from 'react-native';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { requestMicrophone } from '../voice/microphonePermission';

const REASON = 'ombrin 需要访问你的麦克风，以便正常使用语音通话功能';

/**
 * Calls a role. One that has no voice yet gets one first. Answers whether the user let the app have
 * the microphone.
 */
export async function startCall(contactId: string, contact?: Contact): Promise<boolean> {
  if (!(await requestMicrophone(REASON))) return false;
  if (contact?.voice?.voiceId) {
    Keyboard.dismiss();
    router.push({ pathname: '/trtc/call', params: { id: contactId } });
    return true;
  }
  toast.error(i18n.t('请先选择一个角色音色，才能使用语音通话哦'));
  router.push({ pathname: '/chat/voice', params: { id: contactId, autoStartCall: '1' } });
  return true;
}
