import * as Updates from 'expo-updates';
import { toAvailableUpdate } from './availableUpdate';
import { builtInConfig } from './builtInConfig';
import {
  clearRecordOfDownloadedUpdate,
  findCrashedJsBundleId,
  runningJsBundleId,
  saveBuiltInJsBundleId,
} from './lastDownload';
import {
  NIL_BUNDLE_ID,
  type AppUpdateDebugTools,
  type AppUpdater,
  type UpdateDownloadProgress,
} from './types';
import {
  checkForUpdateInChannel,
  defaultUpdateChannel,
  getCurrentUpdateChannel,
  resetUpdateChannel,
} from './updateChannel';
import { storedUpdateState } from './storedUpdateState';

export * from './types';

/**
 * Whether `expo-updates` checks the signature of each bundle. If not, updates are turned off,
 * because a hacked server could run any code in the app.
 */
const areUpdatesSigned = builtInConfig.extra?.areUpdatesSigned === true;

let isStarted = false;

export const appUpdater: AppUpdater = {
  start({ baseUrl, onError }) {
    const isConfigured = !!baseUrl && Updates.isEnabled;
    isStarted = isConfigured && areUpdatesSigned;
    if (isConfigured && !areUpdatesSigned) {
      onError(new Error('Updates need a code signing certificate in the app configuration'));
    }
    saveBuiltInJsBundleId();
  },
  getBundleId: () => runningJsBundleId,
  getBuiltInBundleId: () => storedUpdateState.read().builtInId ?? NIL_BUNDLE_ID,
  getChannel: getCurrentUpdateChannel,
  getCohort: () => storedUpdateState.getCohort(),

  async checkForUpdate({ strategy, onError, channel }) {
    if (!isStarted) return null;
    try {
      // The library stores these parameters, and sends them with the check and the download.
      await Updates.setExtraParamAsync('strategy', strategy);
      await Updates.setExtraParamAsync('cohort', storedUpdateState.getCohort());
      const result = await checkForUpdateInChannel(channel, Updates.checkForUpdateAsync);
      return toAvailableUpdate(result, channel);
    } catch (error) {
      onError(error);
      return null;
    }
  },
  reload: () => Updates.reloadAsync(),

  /**
   * Returns the id of the app update that has crashed. Earlier crashes are not known, so there is
   * at most one id.
   */
  getCrashHistory() {
    const crashedId = findCrashedJsBundleId();
    return crashedId ? [crashedId] : [];
  },
  // `getCrashHistory` compares the last downloaded bundle with the running bundle to detect a
  // crash. Delete the record of the download, so that the same crash is not reported again.
  clearCrashHistory: clearRecordOfDownloadedUpdate,
};

function useDownloadProgress(): UpdateDownloadProgress {
  const { downloadProgress = 0, isUpdatePending } = Updates.useUpdates();
  return { progress: downloadProgress, isDownloaded: isUpdatePending };
}

export const appUpdateDebugTools: AppUpdateDebugTools = {
  isStarted: () => isStarted,
  getDefaultChannel: () => defaultUpdateChannel,
  getFingerprint: () => Updates.runtimeVersion ?? '',
  setCohort: (cohort) => storedUpdateState.update({ cohort }),
  resetChannel: resetUpdateChannel,
  useDownloadProgress,
};
