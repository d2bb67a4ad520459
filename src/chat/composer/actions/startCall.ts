import { router } from 'expo-router';
import { Keyboard } from 'react-native';
import { isAndroid } from '@/core/app';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { microphone } from '@/platform/audio';
import { isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';
import { openSettingAlert } from '@/ui/kit';

async function isMicrophoneAllowed(): Promise<boolean> {
  if (isAndroid && !isWeb && !(await microphone.isAllowed())) {
    // The system's own question does not say what the microphone is for.
    const reason = i18n.t('请授权麦克风权限，以便给 AI 发送语音消息');
    toast(`${i18n.t('麦克风权限说明')}\n${reason}`, { duration: 3000 });
  }
  return microphone.requestPermission();
}

/** Calls a role. One that has no voice yet gets one first. */
export async function startCall(contactId: string, contact?: Contact): Promise<void> {
  if (!(await isMicrophoneAllowed())) {
    openSettingAlert(
      i18n.t('ombrin 需要访问你的麦克风，以便正常使用语音通话功能'),
      i18n.t('请在设置中开启麦克风权限'),
    );
    return;
  }
  if (contact?.voice?.voiceId) {
    Keyboard.dismiss();
    router.push({ pathname: '/trtc/call', params: { id: contactId } });
    return;
  }
  toast.error(i18n.t('请先选择一个角色音色，才能使用语音通话哦'));
  router.push({ pathname: '/chat/voice', params: { id: contactId, autoStartCall: '1' } });
}
