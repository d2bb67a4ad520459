import Constants from 'expo-constants';
import * as Updates from 'expo-updates';
import { clientMemory } from './clientMemory';
import { defaultChannel, getFollowedChannel, onChannel, resetChannel } from './followedChannel';
import {
  NIL_BUNDLE_ID,
  type AvailableUpdate,
  type UpdateClient,
  type UpdateDetails,
  type UpdateTools,
} from './types';

export * from './types';

/**
 * With a certificate in the app configuration the library refuses every bundle without a valid
 * signature. Without one it would run whatever the server sends, so no update is taken then.
 */
const areUpdatesSigned = Constants.expoConfig?.extra?.areUpdatesSigned === true;

const runningId = Updates.updateId ?? '';
if (Updates.isEmbeddedLaunch && runningId) clientMemory.update({ builtInId: runningId });

let isStarted = false;
/** It runs from the next start on, so that it is missing now says nothing. */
let hasJustInstalled = false;

async function download(): Promise<boolean> {
  const result = await Updates.fetchUpdateAsync();
  if (!result.isNew && !result.isRollBackToEmbedded) return false;
  const manifest = result.manifest as { id: string; createdAt?: string } | undefined;
  clientMemory.update({
    installed: manifest && {
      id: manifest.id,
      createdAt: Date.parse(manifest.createdAt ?? '') || 0,
      runtimeVersion: Updates.runtimeVersion,
    },
  });
  hasJustInstalled = true;
  return true;
}

const getText = (value: unknown): string | undefined =>
  typeof value === 'string' ? value : undefined;

function describe(result: Updates.UpdateCheckResult, channel?: string): AvailableUpdate | null {
  const downloadFrom = () => onChannel(channel, download, (isInstalled) => isInstalled);
  const manifestUrl = Constants.expoConfig?.updates?.url;
  if (result.isRollBackToEmbedded) {
    const details: UpdateDetails = { status: 'ROLLBACK', manifestUrl, assetCount: 0 };
    return { id: NIL_BUNDLE_ID, shouldForceUpdate: false, download: downloadFrom, details };
  }
  if (!result.isAvailable) return null;
  const { id, assets, ...manifest } = result.manifest;
  const metadata = 'metadata' in manifest ? (manifest.metadata as Record<string, unknown>) : {};
  return {
    id,
    shouldForceUpdate: String(metadata.shouldForceUpdate) === 'true',
    download: downloadFrom,
    details: {
      status: 'UPDATE',
      message: getText(metadata.message),
      fileUrl: 'launchAsset' in manifest ? manifest.launchAsset.url : undefined,
      manifestUrl,
      assetCount: assets.length,
    },
  };
}

/** A bundle that was installed while an older one runs was given up when it was started. */
function findCrashedBundle(): string | undefined {
  const { installed } = clientMemory.read();
  if (!installed || hasJustInstalled || installed.id === runningId) return undefined;
  const isOlderRunning = (Updates.createdAt?.getTime() ?? 0) < installed.createdAt;
  const isForThisBuild = installed.runtimeVersion === Updates.runtimeVersion;
  return isOlderRunning && isForThisBuild ? installed.id : undefined;
}

export const updateClient: UpdateClient = {
  // The address itself is fixed in the native build.
  start({ baseUrl, onError }) {
    isStarted = !!baseUrl && Updates.isEnabled && areUpdatesSigned;
    if (baseUrl && Updates.isEnabled && !areUpdatesSigned) {
      onError(new Error('Updates need a code signing certificate in the app configuration'));
    }
  },
  getBundleId: () => runningId,
  getMinBundleId: () => clientMemory.read().builtInId ?? NIL_BUNDLE_ID,
  getChannel: getFollowedChannel,
  getCohort: () => clientMemory.getCohort(),

  async checkForUpdate({ strategy, requestHeaders, onError, channel }) {
    if (!isStarted) return null;
    try {
      const wishes = { ...requestHeaders, strategy, cohort: clientMemory.getCohort() };
      for (const [name, value] of Object.entries(wishes)) {
        await Updates.setExtraParamAsync(name, value);
      }
      return describe(await onChannel(channel, Updates.checkForUpdateAsync), channel);
    } catch (error) {
      onError(error);
      return null;
    }
  },
  reload: () => Updates.reloadAsync(),

  getCrashHistory() {
    const crashed = findCrashedBundle();
    return crashed ? [crashed] : [];
  },
  clearCrashHistory() {
    clientMemory.update({ installed: undefined });
    return true;
  },
};

export const updateTools: UpdateTools = {
  isStarted: () => isStarted,
  getDefaultChannel: () => defaultChannel,
  getFingerprint: () => Updates.runtimeVersion ?? '',
  setCohort: (cohort) => clientMemory.update({ cohort }),
  resetChannel,
  useDownload() {
    const { downloadProgress = 0, isUpdatePending } = Updates.useUpdates();
    return { progress: downloadProgress, isDownloaded: isUpdatePending };
  },
};
