import * as Updates from 'expo-updates';
import { storedUpdateState } from './storedUpdateState';

/*
 * `expo-updates` does not report crashes. If a new bundle crashes when the app starts, the library
 * starts the previous bundle at the next start. This file recognises that: it stores which bundle
 * was downloaded last, and compares it with the bundle that is running.
 */

export const runningBundleId = Updates.updateId ?? '';
// Store the id of the built-in bundle while it is running, because a downloaded bundle cannot find
// it out.
if (Updates.isEmbeddedLaunch && runningBundleId)
  storedUpdateState.update({ builtInId: runningBundleId });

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
 * older bundle is running, although the downloaded bundle was made for this build of the app.
 */
export function findCrashedBundle(): string | undefined {
  const { installed } = storedUpdateState.read();
  if (!installed || hasDownloadedSinceStart || installed.id === runningBundleId) return undefined;
  const isOlderRunning = (Updates.createdAt?.getTime() ?? 0) < installed.createdAt;
  const isForThisBuild = installed.runtimeVersion === Updates.runtimeVersion;
  return isOlderRunning && isForThisBuild ? installed.id : undefined;
}

/** Deletes the record of the last download, so that `findCrashedBundle` finds nothing. */
export const clearLastDownload = (): void => storedUpdateState.update({ installed: undefined });
