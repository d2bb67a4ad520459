import { IS_HOT_UPDATER_ENABLED } from '@/core/updates';
import { isWeb } from '@/platform/device';
import { updateTools } from '@/platform/updates';

const RELEASE = '请使用 Release 包测试热更新';

/** Why this app takes no updates: on a badge, and in a sentence. Nothing, where it does. */
export function whyUpdatesAreOff(): { badge: string; text: string } | undefined {
  if (isWeb)
    return { badge: '网页无热更新', text: `网页每次打开都是最新版本，不接收热更新，${RELEASE}` };
  if (__DEV__) return { badge: 'DEV 环境未初始化', text: `DEV 环境不初始化热更新，${RELEASE}` };
  if (IS_HOT_UPDATER_ENABLED && updateTools.isStarted()) return undefined;
  return { badge: '热更新未启动', text: '此安装包没有更新地址或签名证书，热更新未启动' };
}
