import type { UpdateCheckResult } from 'expo-updates';
import { builtInConfig } from './builtInConfig';
import { downloadUpdate } from './lastDownload';
import { NIL_BUNDLE_ID, type AvailableUpdate } from './types';
import { downloadFromUpdateChannel } from './updateChannel';

const toOptionalString = (value: unknown): string | undefined =>
  typeof value === 'string' ? value : undefined;

function readUpdateManifest(manifest: object) {
  const { metadata, launchAsset } = manifest as {
    metadata?: Record<string, unknown>;
    launchAsset?: { url?: string };
  };
  return {
    message: toOptionalString(metadata?.message),
    shouldForceUpdate: String(metadata?.shouldForceUpdate) === 'true',
    fileUrl: launchAsset?.url,
  };
}

/** Creates the update that returns the app to its built-in bundle. The server can request this. */
const createRollbackUpdate = (download: AvailableUpdate['download']): AvailableUpdate => ({
  id: NIL_BUNDLE_ID,
  shouldForceUpdate: false,
  download,
  details: { status: 'ROLLBACK', manifestUrl: builtInConfig.updates?.url, assetCount: 0 },
});

/**
 * Converts the result of an update check. Returns null if there is no new update. Pass `channel` if
 * the app has checked a channel other than the current one.
 */
export function toAvailableUpdate(
  result: UpdateCheckResult,
  channel?: string,
): AvailableUpdate | null {
  const download = () => downloadFromUpdateChannel(channel, downloadUpdate);
  if (result.isRollBackToEmbedded) return createRollbackUpdate(download);
  if (!result.isAvailable) return null;
  const { id, assets } = result.manifest;
  const { message, shouldForceUpdate, fileUrl } = readUpdateManifest(result.manifest);
  return {
    id,
    shouldForceUpdate,
    download,
    details: {
      status: 'UPDATE',
      message,
      fileUrl,
      manifestUrl: builtInConfig.updates?.url,
      assetCount: assets.length,
    },
  };
}
