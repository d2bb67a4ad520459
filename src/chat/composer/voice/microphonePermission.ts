import { isAndroid } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { microphone } from '@/platform/audio';
import { isInsecurePage, isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';
import { openSettingAlert } from '@/ui/kit';

async function ask(reason: string): Promise<boolean> {
  if (isAndroid && !isWeb && !(await microphone.isAllowed())) {
    // The system's own question does not say what the microphone is for.
    const purpose = i18n.t('请授权麦克风权限，以便给 AI 发送语音消息');
    toast(`${i18n.t('麦克风权限说明')}\n${purpose}`, { duration: 3000 });
  }
  if (await microphone.requestPermission()) return true;
  // eslint-disable-next-line house/no-late-steps -- it explains the answer that the user has just given to the system
  openSettingAlert(
    i18n.t(reason),
    i18n.t(isInsecurePage ? '麦克风只能在安全连接（https）下使用' : '请在设置中开启麦克风权限'),
  );
  return false;
}

/**
 * Asks for the microphone where that is needed. After a refusal the user reads the reason, a
 * translation key, and what to do.
 */
export async function requestMicrophone(reason: string): Promise<boolean> {
  try {
    return await ask(reason);
  } catch (error) {
    logger.error('Failed to ask for the microphone', error);
    toast.error(i18n.t('音频权限初始化失败'));
    return false;
  }
}
