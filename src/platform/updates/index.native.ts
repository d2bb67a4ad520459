import Constants from 'expo-constants';
import * as Updates from 'expo-updates';
import { toAvailableUpdate } from './availableUpdate';
import { clearLastDownload, findCrashedBundle, runningBundleId } from './lastDownload';
import { NIL_BUNDLE_ID, type UpdateClient, type UpdateDownload, type UpdateTools } from './types';
import {
  defaultUpdateChannel,
  getCurrentUpdateChannel,
  resetChannel,
  runOnUpdateChannel,
} from './updateChannel';
import { storedUpdateState } from './storedUpdateState';

export * from './types';

/**
 * Whether `expo-updates` checks the signature of each bundle, which requires a certificate in the
 * app configuration. Without signatures, updates are turned off, because a hacked server could run
 * any code in the app.
 */
const areUpdatesSigned = Constants.expoConfig?.extra?.areUpdatesSigned === true;

let isStarted = false;

export const updateClient: UpdateClient = {
  // The URL for updates is part of the native build. `baseUrl` only decides whether updates are
  // turned on.
  start({ baseUrl, onError }) {
    isStarted = !!baseUrl && Updates.isEnabled && areUpdatesSigned;
    if (baseUrl && Updates.isEnabled && !areUpdatesSigned) {
      onError(new Error('Updates need a code signing certificate in the app configuration'));
    }
  },
  getBundleId: () => runningBundleId,
  getMinBundleId: () => storedUpdateState.read().builtInId ?? NIL_BUNDLE_ID,
  getChannel: getCurrentUpdateChannel,
  getCohort: () => storedUpdateState.getCohort(),

  async checkForUpdate({ strategy, requestHeaders, onError, channel }) {
    if (!isStarted) return null;
    try {
      const params = { ...requestHeaders, strategy, cohort: storedUpdateState.getCohort() };
      for (const [name, value] of Object.entries(params)) {
        await Updates.setExtraParamAsync(name, value);
      }
      const result = await runOnUpdateChannel(channel, Updates.checkForUpdateAsync);
      return toAvailableUpdate(result, channel);
    } catch (error) {
      onError(error);
      return null;
    }
  },
  reload: () => Updates.reloadAsync(),

  /** Returns at most one id, because only the last download is known. */
  getCrashHistory() {
    const crashedId = findCrashedBundle();
    return crashedId ? [crashedId] : [];
  },
  clearCrashHistory: clearLastDownload,
};

function useDownloadProgress(): UpdateDownload {
  const { downloadProgress = 0, isUpdatePending } = Updates.useUpdates();
  return { progress: downloadProgress, isDownloaded: isUpdatePending };
}

export const updateTools: UpdateTools = {
  isStarted: () => isStarted,
  getDefaultChannel: () => defaultUpdateChannel,
  getFingerprint: () => Updates.runtimeVersion ?? '',
  setCohort: (cohort) => storedUpdateState.update({ cohort }),
  resetChannel,
  useDownloadProgress,
};
