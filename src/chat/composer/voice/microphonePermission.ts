import { isAndroid } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { deviceMicrophone } from '@/platform/audio';
import { isInsecurePage, isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';
import { openSettingAlert } from '@/ui/kit';

/**
 * The translation keys of the reasons that the app shows after a refusal. Do not correct the app's
 * name in the keys: the translated texts contain the right name.
 */
const REASONS = {
  voiceMessage: 'tascal 需要访问你的麦克风，以便正常使用麦克风功能',
  call: 'ombrin 需要访问你的麦克风，以便正常使用语音通话功能',
};

/** Shows why the app needs the microphone, because Android's permission dialog does not say so. */
async function showReasonOnAndroid(): Promise<void> {
  if (!isAndroid || isWeb) return;
  const isAllowed = await deviceMicrophone.isAllowed();
  if (isAllowed) return;
  const reason = i18n.t('请授权麦克风权限，以便给 AI 发送语音消息');
  toast(`${i18n.t('麦克风权限说明')}\n${reason}`, { duration: 3000 });
}

/**
 * Asks for access to the microphone, and resolves to whether the app may use it. After a refusal,
 * also shows the reason and a button to the settings. Never rejects.
 */
export async function requestMicrophonePermission(purpose: keyof typeof REASONS): Promise<boolean> {
  try {
    await showReasonOnAndroid();
    const isAllowed = await deviceMicrophone.requestPermission();
    if (isAllowed) return true;
    const advice = isInsecurePage
      ? '麦克风只能在安全连接（https）下使用'
      : '请在设置中开启麦克风权限';
    // eslint-disable-next-line house/no-late-steps -- the user has just answered the permission request
    openSettingAlert(i18n.t(REASONS[purpose]), i18n.t(advice));
    return false;
  } catch (error) {
    logger.error('Failed to ask for the microphone', error);
    toast.error(i18n.t('音频权限初始化失败'));
    return false;
  }
}
