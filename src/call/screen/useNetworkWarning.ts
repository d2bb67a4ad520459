import { useEffect } from 'react';
import { i18n } from '@/core/i18n';
import { subscribeToConnectionChanges } from '@/platform/network';
import { toast } from '@/platform/toast';

/**
 * The options of toasts about the state of a call. The toasts share an id, so that a toast about
 * the end of the call replaces the warning about the network.
 */
export const CALL_INTERRUPTION_TOAST_OPTIONS = { id: 'trtc-call-network-error' };

/** Shows a toast when the network is lost. The call continues, since the network may return. */
export function useNetworkWarning(): void {
  useEffect(() => {
    return subscribeToConnectionChanges((isConnected) => {
      if (!isConnected)
        toast.error(i18n.t('网络连接失败，请检查网络设置'), CALL_INTERRUPTION_TOAST_OPTIONS);
    });
  }, []);
}
