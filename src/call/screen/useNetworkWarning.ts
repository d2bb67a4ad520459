import { useEffect } from 'react';
import { i18n } from '@/core/i18n';
import { subscribeNetwork } from '@/platform/network';
import { toast } from '@/platform/toast';

/** What is said of the end of a call takes the place of what was said of its network. */
export const CALL_TOAST = { id: 'trtc-call-network-error' };

/** Says that the network is gone. The call goes on, as it may return. */
export function useNetworkWarning(): void {
  useEffect(
    () =>
      subscribeNetwork((isConnected) => {
        if (isConnected) return;
        toast.error(i18n.t('网络连接失败，请检查网络设置'), CALL_TOAST);
      }),
    [],
  );
}
