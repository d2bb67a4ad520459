import { useState } from 'react';
import { logger } from '@/core/diagnostics';
import { ensureHotUpdaterInitialized } from '@/core/updates';
import { updateTools } from '@/platform/updates';
import { createChannelTools } from './createChannelTools';
import { findUnavailableReason, readRuntimeInfo, type UpdateRuntimeInfo } from './runtimeInfo';
import { useUpdateActions } from './useUpdateActions';
import { useUpdateStatus } from './useUpdateStatus';

export type UpdatePanel = ReturnType<typeof useUpdatePanel>;

/**
 * Starts the update client, and returns information about the running app or an error. Returns
 * neither if this build does not support updates.
 */
function initializeUpdateClient(): { info?: UpdateRuntimeInfo; error?: unknown } {
  ensureHotUpdaterInitialized();
  if (findUnavailableReason()) return {};
  try {
    return { info: readRuntimeInfo() };
  } catch (error) {
    logger.error('[Updates]', error);
    return { error };
  }
}

/** Returns the state of the update panel, and a function for each of its buttons. */
export function useUpdatePanel() {
  const [initial] = useState(initializeUpdateClient);
  const [info, setInfo] = useState(initial.info);
  const statusControl = useUpdateStatus(initial.error);
  const { status, errorText, showError } = statusControl;
  const download = updateTools.useDownloadProgress();

  const refresh = () => {
    try {
      setInfo(readRuntimeInfo());
    } catch (error) {
      showError(error);
    }
  };
  const actions = useUpdateActions(statusControl, refresh);
  const channelTools = createChannelTools(statusControl, info, refresh);

  const unavailableReason = findUnavailableReason();
  const isEnabled = !unavailableReason;
  const isBusy = status === 'checking' || status === 'downloading' || status === 'reloading';
  const canInstall = status === 'updateAvailable' || status === 'error';
  return {
    status,
    errorText,
    info,
    refresh,
    download,
    unavailableReason,
    isEnabled,
    canCheck: isEnabled && !isBusy,
    canDownload: isEnabled && canInstall && !!actions.found,
    canRestart: isEnabled && (status === 'ready' || download.isDownloaded),

    found: actions.found,
    check: actions.check,
    switchTo: actions.switchTo,
    downloadFound: actions.downloadFound,
    restart: actions.restart,

    applyCohort: channelTools.applyCohort,
    resetChannel: channelTools.resetChannel,
    showChannelBlocker: channelTools.showChannelBlocker,
  };
}
