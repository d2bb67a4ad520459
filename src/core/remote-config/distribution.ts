import { declaredChannel } from '@/platform/distribution';
import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';

export type DistributionChannel = 'overseas' | 'mainland';

const isChannel = (value: unknown): value is DistributionChannel =>
  value === 'overseas' || value === 'mainland';

function readBuildChannel(): DistributionChannel {
  if (isChannel(declaredChannel)) return declaredChannel;
  throw new Error('Missing or invalid native distribution channel; rebuild the Android app');
}

function readOverride(): DistributionChannel | undefined {
  try {
    const stored = SyncStorage.getItem(STORAGE_KEYS.DEV_DISTRIBUTION_CHANNEL);
    return isChannel(stored) ? stored : undefined;
  } catch {
    return undefined;
  }
}

// Fixed for the run: the sign-in methods must not change while the app is used.
export const buildDistributionChannel = readBuildChannel();
export const distributionOverride = readOverride();
export const distributionChannel = distributionOverride ?? buildDistributionChannel;
export const isMainland = distributionChannel === 'mainland';
export const channelFeatures = { emailLogin: isMainland, googleLogin: !isMainland };

/** For developers; it holds from the next start on. */
export function setDistributionOverride(channel?: DistributionChannel | null): void {
  if (channel) SyncStorage.setItem(STORAGE_KEYS.DEV_DISTRIBUTION_CHANNEL, channel);
  else SyncStorage.removeItem(STORAGE_KEYS.DEV_DISTRIBUTION_CHANNEL);
}
