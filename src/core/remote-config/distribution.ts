import { appDistributionChannel } from '@/platform/distribution';
import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';

export type DistributionChannel = 'overseas' | 'mainland';

const isDistributionChannel = (value: unknown): value is DistributionChannel =>
  value === 'overseas' || value === 'mainland';

function readBuildChannel(): DistributionChannel {
  if (isDistributionChannel(appDistributionChannel)) return appDistributionChannel;
  throw new Error('Missing or invalid native distribution channel; rebuild the Android app');
}

function readChannelOverride(): DistributionChannel | undefined {
  try {
    const stored = SyncStorage.getItem(STORAGE_KEYS.DEV_DISTRIBUTION_CHANNEL);
    return isDistributionChannel(stored) ? stored : undefined;
  } catch {
    return undefined;
  }
}

// The app's distribution channel. Read only once, because the available sign-in methods depend on
// it and must not change while the app runs.
export const buildDistributionChannel = readBuildChannel();
export const distributionOverride = readChannelOverride();
export const distributionChannel = distributionOverride ?? buildDistributionChannel;
export const isMainland = distributionChannel === 'mainland';
export const channelFeatures = { emailLogin: isMainland, googleLogin: !isMainland };

/**
 * Sets another distribution channel for testing, or removes it. Takes effect when the app restarts.
 */
export function setDistributionOverride(channel?: DistributionChannel | null): void {
  if (channel) SyncStorage.setItem(STORAGE_KEYS.DEV_DISTRIBUTION_CHANNEL, channel);
  else SyncStorage.removeItem(STORAGE_KEYS.DEV_DISTRIBUTION_CHANNEL);
}
