import { IS_HOT_UPDATER_ENABLED } from '@/core/updates';
import { isWeb } from '@/platform/device';
import { updateTools } from '@/platform/updates';
import type { Badge } from './updateStatus';

const RELEASE = '请使用 Release 包测试热更新';

const explain = (label: string, text: string): { badge: Badge; text: string } => ({
  badge: { label, tone: 'warning' },
  text,
});

/** Why this app takes no updates: on a badge, and in a sentence. Nothing, where it does. */
export function whyUpdatesAreOff() {
  if (isWeb) return explain('网页无热更新', `网页每次打开都是最新版本，不接收热更新，${RELEASE}`);
  if (__DEV__) return explain('DEV 环境未初始化', `DEV 环境不初始化热更新，${RELEASE}`);
  if (IS_HOT_UPDATER_ENABLED && updateTools.isStarted()) return undefined;
  return explain('热更新未启动', '此安装包没有更新地址或签名证书，热更新未启动');
}
