import * as Updates from 'expo-updates';
import { storedUpdateState } from './storedUpdateState';

/*
 * `expo-updates` does not report crashes. If a new bundle crashes when the app starts, the library
 * starts the previous bundle at the next start. This file recognises that: it stores which bundle
 * was downloaded last, and compares it with the bundle that is running.
 */

export const runningJsBundleId = Updates.updateId ?? '';

/**
 * Stores the id of the built-in bundle if that bundle is running. Call this at each start, before a
 * download: later, when a downloaded bundle is running, the app can no longer find out this id.
 */
export function saveBuiltInJsBundleId(): void {
  if (!Updates.isEmbeddedLaunch || !runningJsBundleId) return;
  storedUpdateState.update({ builtInId: runningJsBundleId });
}

/**
 * Whether a bundle has been downloaded since the app started. This bundle has not run yet, so
 * `findCrashedJsBundleId` must not report it as crashed.
 */
let hasDownloadedSinceStart = false;

/**
 * Downloads the newest version of the app's JavaScript bundle. Resolves to false if the app is
 * already up to date.
 */
export async function downloadUpdate(): Promise<boolean> {
  const result = await Updates.fetchUpdateAsync();
  if (result.isNew) {
    recordDownloadedUpdate(result.manifest);
  } else if (result.isRollBackToEmbedded) {
    // The app returns to its built-in bundle, so no downloaded bundle is in use.
    clearRecordOfDownloadedUpdate();
  } else {
    return false;
  }
  hasDownloadedSinceStart = true;
  return true;
}

function recordDownloadedUpdate(manifest: { id: string; createdAt?: string }): void {
  storedUpdateState.update({
    lastDownload: {
      id: manifest.id,
      createdAt: Date.parse(manifest.createdAt ?? '') || 0,
      runtimeVersion: Updates.runtimeVersion,
    },
  });
}

/**
 * Returns the id of the last downloaded bundle if that bundle has crashed, so that an older bundle
 * is running.
 */
export function findCrashedJsBundleId(): string | undefined {
  const { lastDownload } = storedUpdateState.read();
  if (!lastDownload || hasDownloadedSinceStart) return undefined;
  if (lastDownload.id === runningJsBundleId) return undefined;
  // The downloaded bundle has not crashed if the user has installed another build of the app, and
  // the bundle is older than the built-in one or cannot run in this build.
  const isNewerRunning = (Updates.createdAt?.getTime() ?? 0) >= lastDownload.createdAt;
  const isForOtherBuild = lastDownload.runtimeVersion !== Updates.runtimeVersion;
  return isNewerRunning || isForOtherBuild ? undefined : lastDownload.id;
}

/**
 * Deletes the record of the last downloaded update after a crash of this update was counted.
 * Otherwise, the next start of the app would count the same crash again.
 */
export const clearRecordOfDownloadedUpdate = (): void =>
  storedUpdateState.update({ lastDownload: undefined });
