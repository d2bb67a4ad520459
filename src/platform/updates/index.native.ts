import Constants from 'expo-constants';
import * as Updates from 'expo-updates';
import {
  NIL_BUNDLE_ID,
  type AvailableUpdate,
  type UpdateClient,
  type UpdateDetails,
  type UpdateTools,
} from './types';
import { defaultChannel, getCurrentChannel, resetChannel, runOnChannel } from './updateChannel';
import { updateStorage } from './updateStorage';

export * from './types';

/**
 * Whether `expo-updates` checks the signature of each bundle, which requires a certificate in the
 * app configuration. Without signatures, updates are turned off, because a hacked server could run
 * any code in the app.
 */
const areUpdatesSigned = Constants.expoConfig?.extra?.areUpdatesSigned === true;

const runningId = Updates.updateId ?? '';
if (Updates.isEmbeddedLaunch && runningId) updateStorage.update({ builtInId: runningId });

let isStarted = false;
/**
 * Whether a bundle was downloaded since the app has started. The new bundle runs only after the
 * next start.
 */
let hasNewBundle = false;

/** Downloads the newest bundle of the current channel. Returns whether there was a new one. */
async function downloadUpdate(): Promise<boolean> {
  const result = await Updates.fetchUpdateAsync();
  if (!result.isNew && !result.isRollBackToEmbedded) return false;
  const manifest = result.manifest as { id: string; createdAt?: string } | undefined;
  updateStorage.update({
    installed: manifest && {
      id: manifest.id,
      createdAt: Date.parse(manifest.createdAt ?? '') || 0,
      runtimeVersion: Updates.runtimeVersion,
    },
  });
  hasNewBundle = true;
  return true;
}

const toOptionalString = (value: unknown): string | undefined =>
  typeof value === 'string' ? value : undefined;

/** Returns an object for the update that the server offers, or null if there is no new update. */
function toAvailableUpdate(
  result: Updates.UpdateCheckResult,
  channel?: string,
): AvailableUpdate | null {
  // Keep the update's channel only if the bundle was downloaded. Otherwise, return to the previous
  // channel.
  const download = () => runOnChannel(channel, downloadUpdate, (isInstalled) => isInstalled);
  const manifestUrl = Constants.expoConfig?.updates?.url;
  if (result.isRollBackToEmbedded) {
    const details: UpdateDetails = { status: 'ROLLBACK', manifestUrl, assetCount: 0 };
    return { id: NIL_BUNDLE_ID, shouldForceUpdate: false, download, details };
  }
  if (!result.isAvailable) return null;
  const { id, assets, ...manifest } = result.manifest;
  const metadata = 'metadata' in manifest ? (manifest.metadata as Record<string, unknown>) : {};
  return {
    id,
    shouldForceUpdate: String(metadata.shouldForceUpdate) === 'true',
    download,
    details: {
      status: 'UPDATE',
      message: toOptionalString(metadata.message),
      fileUrl: 'launchAsset' in manifest ? manifest.launchAsset.url : undefined,
      manifestUrl,
      assetCount: assets.length,
    },
  };
}

/**
 * Returns the id of the bundle that was downloaded last, if it crashed. In that case,
 * `expo-updates` has started an older bundle.
 */
function findCrashedBundle(): string | undefined {
  const { installed } = updateStorage.read();
  if (!installed || hasNewBundle || installed.id === runningId) return undefined;
  const isOlderRunning = (Updates.createdAt?.getTime() ?? 0) < installed.createdAt;
  const isForThisBuild = installed.runtimeVersion === Updates.runtimeVersion;
  return isOlderRunning && isForThisBuild ? installed.id : undefined;
}

export const updateClient: UpdateClient = {
  // The URL for updates is part of the native build. `baseUrl` only decides whether updates are
  // turned on.
  start({ baseUrl, onError }) {
    isStarted = !!baseUrl && Updates.isEnabled && areUpdatesSigned;
    if (baseUrl && Updates.isEnabled && !areUpdatesSigned) {
      onError(new Error('Updates need a code signing certificate in the app configuration'));
    }
  },
  getBundleId: () => runningId,
  getMinBundleId: () => updateStorage.read().builtInId ?? NIL_BUNDLE_ID,
  getChannel: getCurrentChannel,
  getCohort: () => updateStorage.getCohort(),

  async checkForUpdate({ strategy, requestHeaders, onError, channel }) {
    if (!isStarted) return null;
    try {
      const params = { ...requestHeaders, strategy, cohort: updateStorage.getCohort() };
      for (const [name, value] of Object.entries(params)) {
        await Updates.setExtraParamAsync(name, value);
      }
      const result = await runOnChannel(channel, Updates.checkForUpdateAsync);
      return toAvailableUpdate(result, channel);
    } catch (error) {
      onError(error);
      return null;
    }
  },
  reload: () => Updates.reloadAsync(),

  getCrashHistory() {
    const crashedId = findCrashedBundle();
    return crashedId ? [crashedId] : [];
  },
  clearCrashHistory() {
    updateStorage.update({ installed: undefined });
    return true;
  },
};

export const updateTools: UpdateTools = {
  isStarted: () => isStarted,
  getDefaultChannel: () => defaultChannel,
  getFingerprint: () => Updates.runtimeVersion ?? '',
  setCohort: (cohort) => updateStorage.update({ cohort }),
  resetChannel,
  useDownload() {
    const { downloadProgress = 0, isUpdatePending } = Updates.useUpdates();
    return { progress: downloadProgress, isDownloaded: isUpdatePending };
  },
};
