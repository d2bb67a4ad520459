import { onSessionExpired } from '@/core/api';
import { i18n } from '@/core/i18n';
import { enableRefetchOnReconnectAndFocus } from '@/core/query';
import { onStorageFull } from '@/core/state';
import { toast } from '@/platform/toast';
import { watchSessionOfOtherTabs } from './otherTabs';
import { logoutSession } from './signOut/logoutSession';

/** Starts listeners that run until the app closes. Call this only once, at start-up. */
export function startAccountSessionListeners(): void {
  // A session expires when its tokens can never be refreshed again.
  onSessionExpired(() => logoutSession());
  watchSessionOfOtherTabs();
  enableRefetchOnReconnectAndFocus();
  onStorageFull(() =>
    toast.error(i18n.t('存储空间已满，新的更改在重启后可能丢失'), { id: 'storage-full' }),
  );
}
