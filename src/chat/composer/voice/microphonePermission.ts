import { isAndroid } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { deviceMicrophone } from '@/platform/audio';
import { isInsecurePage, isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';
import { openSettingAlert } from '@/ui/kit';

/**
 * Android's permission request does not say what the microphone is for, so show the reason in a
 * toast first.
 */
async function showPermissionReasonOnAndroid(): Promise<void> {
  if (!isAndroid || isWeb) return;
  const isAllowed = await deviceMicrophone.isAllowed();
  if (isAllowed) return;
  const purpose = i18n.t('请授权麦克风权限，以便给 AI 发送语音消息');
  toast(`${i18n.t('麦克风权限说明')}\n${purpose}`, { duration: 3000 });
}

/**
 * After a refusal, shows an alert with the reason (`reasonKey`, a translation key) and a button to
 * the settings. Never rejects.
 */
export async function requestMicrophonePermission(reasonKey: string): Promise<boolean> {
  try {
    await showPermissionReasonOnAndroid();
    const isAllowed = await deviceMicrophone.requestPermission();
    if (isAllowed) return true;
    const advice = isInsecurePage
      ? '麦克风只能在安全连接（https）下使用'
      : '请在设置中开启麦克风权限';
    // eslint-disable-next-line house/no-late-steps -- the user has just answered the permission request
    openSettingAlert(i18n.t(reasonKey), i18n.t(advice));
    return false;
  } catch (error) {
    logger.error('Failed to ask for the microphone', error);
    toast.error(i18n.t('音频权限初始化失败'));
    return false;
  }
}
