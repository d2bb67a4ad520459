/*
 * Reads the facts about the running app that the update panel shows, and decides from them what is
 * possible. One function tells whether this build can get updates at all, another whether it may
 * go to a given channel. Both return undefined when nothing stands in the way, and otherwise a
 * text for the user.
 */
import { APP_CONFIG } from '@/core/app';
import { IS_HOT_UPDATER_ENABLED } from '@/core/updates';
import { isWeb } from '@/platform/device';
import { appUpdateDebugTools, appUpdater } from '@/platform/updates';
import type { Badge } from './updateStatus';

/**
 * A snapshot: after a change of channel or cohort, `readRuntimeInfo` must run again to show it.
 */
export interface AppRuntimeInfo {
  appVersion: string;
  bundleId: string;
  builtInBundleId: string;
  channel: string;
  defaultChannel: string;
  cohort: string;
  fingerprint: string;
  crashCount: number;
}

/**
 * `||` also turns an empty fingerprint into 'none'.
 */
export const readRuntimeInfo = (): AppRuntimeInfo => ({
  appVersion: APP_CONFIG.version,
  bundleId: appUpdater.getBundleId(),
  builtInBundleId: appUpdater.getBuiltInBundleId(),
  channel: appUpdater.getChannel(),
  defaultChannel: appUpdateDebugTools.getDefaultChannel(),
  cohort: appUpdater.getCohort(),
  fingerprint: appUpdateDebugTools.getFingerprint() || 'none',
  crashCount: appUpdater.getCrashHistory().length,
});

interface UpdatesUnavailableReason {
  badge: Badge;
  text: string;
}

const RELEASE_BUILD_HINT = '请使用 Release 包测试热更新';

const createUpdatesUnavailableReason = (label: string, text: string): UpdatesUnavailableReason => ({
  badge: { label, tone: 'warning' },
  text,
});

/** Returns the reason why this build cannot receive updates, or undefined if it can. */
export function getUpdatesUnavailableReason(): UpdatesUnavailableReason | undefined {
  // Comes before the `__DEV__` test, so a web page in development gets the web text.
  if (isWeb) {
    return createUpdatesUnavailableReason(
      '网页无热更新',
      `网页每次打开都是最新版本，不接收热更新，${RELEASE_BUILD_HINT}`,
    );
  }
  if (__DEV__) {
    return createUpdatesUnavailableReason(
      'DEV 环境未初始化',
      `DEV 环境不初始化热更新，${RELEASE_BUILD_HINT}`,
    );
  }
  if (IS_HOT_UPDATER_ENABLED && appUpdateDebugTools.isStarted()) return undefined;
  return createUpdatesUnavailableReason(
    '热更新未启动',
    '此安装包没有更新地址或签名证书，热更新未启动',
  );
}

/** Returns the reason why the app cannot switch to a channel now, or undefined if it can. */
export function getUpdateChannelSwitchProblem(
  target: string,
  info?: AppRuntimeInfo,
): string | undefined {
  if (!target) return '请输入目标 channel';
  // Without `info` the app counts as being on its default channel, so any non-empty target is
  // allowed.
  const isOnDefaultChannel = !info || info.channel === info.defaultChannel;
  // With the default 'production', an app on 'beta' may check 'beta' again, but needs a reset
  // before 'test' or 'production'.
  if (isOnDefaultChannel || target === info.channel) return undefined;
  return target === info.defaultChannel
    ? '返回默认 channel 请使用“重置 channel”，不要检查默认 channel'
    : `当前已切到 ${info.channel}，请先重置 channel 并重启后再切换`;
}
