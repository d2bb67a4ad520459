import { sensorTrack } from '@/core/analytics';
import { apiClient } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionGeneration } from '@/core/events';
import { i18n } from '@/core/i18n';
import { uploadJson } from '@/core/uploads';
import type { LoginType } from '@/model';
import { toast } from '@/platform/toast';
import { pauseAndDrainContactMemorySync } from '@/roles';
import { exportAllData, getFilePath } from '../backup/exportFiles';
import { readLoginType, resetSession } from './resetSession';

const TOAST = { id: 'backup' };

async function backUp(isCurrent: () => boolean): Promise<void> {
  try {
    const name = await exportAllData();
    await uploadJson(getFilePath(name), isCurrent);
    if (isCurrent()) toast.success(i18n.t('备份成功'), TOAST);
  } catch (error) {
    logger.error('退出登录前备份失败:', error);
    if (isCurrent()) toast.error(i18n.t('备份失败'), TOAST);
  }
  if (!isCurrent()) toast.dismiss(TOAST.id);
}

function trackLogout(): void {
  try {
    sensorTrack.track('account_logout');
  } catch (error) {
    logger.error('退出登录埋点失败:', error);
  }
}

async function signOut(loginType = readLoginType()): Promise<void> {
  let token = apiClient.getToken();
  const generation = getSessionGeneration();
  const isCurrent = () => apiClient.getToken() === token && getSessionGeneration() === generation;
  try {
    await pauseAndDrainContactMemorySync('session-ending');
    if (token && isCurrent()) {
      toast.loading(i18n.t('正在备份数据...'), TOAST);
      // Renewed now, the tokens last for the backup. A change during it means another sign-in.
      token = (await apiClient.updateToken()).token ?? token;
      await backUp(isCurrent);
    }
  } finally {
    if (isCurrent()) {
      trackLogout();
      await resetSession(loginType);
    }
  }
}

let running: Promise<void> | undefined;

/**
 * Signs out: backs up what is on this device only, clears the account's data and shows the
 * sign-in screen. All who ask meanwhile share one sign-out. It stops without a word when
 * somebody else signs in before the clean-up.
 */
export function logoutSession({ loginType }: { loginType?: LoginType } = {}): Promise<void> {
  running ??= signOut(loginType).finally(() => {
    running = undefined;
  });
  return running;
}
