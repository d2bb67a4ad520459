import { APP_CONFIG } from '@/core/app';
import { updateClient, updateTools } from '@/platform/updates';

/** What the update client says of the running bundle. */
export interface RuntimeInfo {
  appVersion: string;
  bundleId: string;
  minBundleId: string;
  channel: string;
  defaultChannel: string;
  cohort: string;
  fingerprint: string;
  crashCount: number;
}

export const readRuntimeInfo = (): RuntimeInfo => ({
  appVersion: APP_CONFIG.version,
  bundleId: updateClient.getBundleId(),
  minBundleId: updateClient.getMinBundleId(),
  channel: updateClient.getChannel(),
  defaultChannel: updateTools.getDefaultChannel(),
  cohort: updateClient.getCohort(),
  fingerprint: updateTools.getFingerprint() || 'none',
  crashCount: updateClient.getCrashHistory().length,
});

/** Why the app cannot go over to a channel now. */
export function findChannelBlocker(target: string, info?: RuntimeInfo): string | undefined {
  if (!target) return '请输入目标 channel';
  if (!info || info.channel === info.defaultChannel) return undefined;
  if (target === info.defaultChannel) {
    return '返回默认 channel 请使用“重置 channel”，不要检查默认 channel';
  }
  return target === info.channel
    ? undefined
    : `当前已切到 ${info.channel}，请先重置 channel 并重启后再切换`;
}
