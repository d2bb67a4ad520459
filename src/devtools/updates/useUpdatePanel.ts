import { useState } from 'react';
import { logger } from '@/core/diagnostics';
import { ensureHotUpdaterInitialized } from '@/core/updates';
import { appUpdateDebugTools } from '@/platform/updates';
import { createFunctionsToSwitchUpdateChannel } from './createFunctionsToSwitchUpdateChannel';
import { getUpdatesUnavailableReason, readRuntimeInfo, type AppRuntimeInfo } from './runtimeInfo';
import { useAppUpdateActions } from './useAppUpdateActions';
import { useUpdateStatus } from './useUpdateStatus';

export type UpdatePanelState = ReturnType<typeof useUpdatePanel>;

/**
 * Starts the update client if it is not running yet, and returns information about the running app
 * or an error. Returns neither if this build does not support updates.
 */
function initializeUpdateClient(): { info?: AppRuntimeInfo; error?: unknown } {
  ensureHotUpdaterInitialized();
  if (getUpdatesUnavailableReason()) return {};
  try {
    return { info: readRuntimeInfo() };
  } catch (error) {
    logger.error('[Updates]', error);
    return { error };
  }
}

export function useUpdatePanel() {
  const [initial] = useState(initializeUpdateClient);
  const [info, setInfo] = useState(initial.info);
  const statusControl = useUpdateStatus(initial.error);
  const { status, errorText, showErrorDetails } = statusControl;
  const download = appUpdateDebugTools.useDownloadProgress();

  const refreshInfo = () => {
    try {
      setInfo(readRuntimeInfo());
    } catch (error) {
      showErrorDetails(error);
    }
  };
  const { found, check, switchTo, downloadFound, restart } = useAppUpdateActions(
    statusControl,
    refreshInfo,
  );
  const { applyCohort, resetChannel, canSwitchOrShowReason } = createFunctionsToSwitchUpdateChannel(
    statusControl,
    info,
    refreshInfo,
  );

  const unavailableReason = getUpdatesUnavailableReason();
  const isEnabled = !unavailableReason;
  const isBusy = status === 'checking' || status === 'downloading' || status === 'reloading';
  const canInstall = status === 'updateAvailable' || status === 'error';
  return {
    status,
    errorText,
    unavailableReason,
    info,
    found,
    download,

    isEnabled,
    canCheck: isEnabled && !isBusy,
    canDownload: isEnabled && canInstall && !!found,
    canRestart: isEnabled && (status === 'ready' || download.isDownloaded),

    refreshInfo,
    check,
    switchTo,
    downloadFound,
    restart,
    applyCohort,
    resetChannel,
    canSwitchOrShowReason,
  };
}
