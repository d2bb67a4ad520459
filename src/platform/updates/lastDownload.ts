import * as Updates from 'expo-updates';
import { storedUpdateState } from './storedUpdateState';

/*
 * `expo-updates` does not report crashes. If a new bundle crashes when the app starts, the library
 * starts the previous bundle at the next start. This file recognises that: it stores which bundle
 * was downloaded last, and compares it with the bundle that is running.
 */

export const runningBundleId = Updates.updateId ?? '';

/**
 * Stores the id of the built-in bundle if that bundle is running. Call this at each start, before a
 * download: later, when a downloaded bundle is running, the app can no longer find out this id.
 */
export function recordBuiltInBundleId(): void {
  if (!Updates.isEmbeddedLaunch || !runningBundleId) return;
  storedUpdateState.update({ builtInId: runningBundleId });
}

/**
 * Whether a bundle was downloaded since the app started. The bundle runs only after the next start,
 * so it cannot have crashed yet.
 */
let hasDownloadedSinceStart = false;

/** Downloads the newest bundle of the current channel. Resolves to whether there was a new one. */
export async function downloadUpdate(): Promise<boolean> {
  const result = await Updates.fetchUpdateAsync();
  if (!result.isNew && !result.isRollBackToEmbedded) return false;
  // A rollback to the built-in bundle has no manifest, so it deletes the record of the last
  // download.
  const manifest = result.manifest as { id: string; createdAt?: string } | undefined;
  storedUpdateState.update({
    installed: manifest && {
      id: manifest.id,
      createdAt: Date.parse(manifest.createdAt ?? '') || 0,
      runtimeVersion: Updates.runtimeVersion,
    },
  });
  hasDownloadedSinceStart = true;
  return true;
}

/**
 * Returns the id of the bundle that was downloaded last, if it has crashed. It has crashed if an
 * older bundle is running instead. There are three other reasons why a downloaded bundle may not be
 * running:
 *
 * - It was downloaded since the app started, so it runs only after the next start.
 * - The user has installed a new build of the app, which contains a newer bundle or needs bundles
 *   with another runtime version.
 * - The server has requested a rollback. `downloadUpdate` then deletes the record.
 */
export function findCrashedBundleId(): string | undefined {
  const { installed: lastDownload } = storedUpdateState.read();
  if (!lastDownload || hasDownloadedSinceStart) return undefined;
  const isRunning = lastDownload.id === runningBundleId;
  const isOlderRunning = (Updates.createdAt?.getTime() ?? 0) < lastDownload.createdAt;
  const isForThisBuild = lastDownload.runtimeVersion === Updates.runtimeVersion;
  return !isRunning && isOlderRunning && isForThisBuild ? lastDownload.id : undefined;
}

/** Deletes the record of the last download, so that `findCrashedBundleId` finds nothing. */
export const clearLastDownload = (): void => storedUpdateState.update({ installed: undefined });
