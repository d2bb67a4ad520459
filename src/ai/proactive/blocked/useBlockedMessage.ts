import { useEffect, useLayoutEffect, useRef } from 'react';
import { AppState } from 'react-native';
import { useAssets } from '@/core/balance';
import { useProfile } from '@/core/profile';
import { useCorvelConfig } from '@/core/remote-config';
import { getContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { markUserBlocked, markUserUnblocked } from '../../pipeline/blocking/blockedState';
import { blockedMessageManager } from './BlockedMessageManager';
import { writeBlockedMessage } from './writeBlockedMessage';

/**
 * After the user has blocked a role, the role sends a series of messages. Cancels the series of
 * each role that is no longer blocked, for example because the user has unblocked it on another
 * device.
 */
function cancelOutdatedFlows(): void {
  const blockedIds = getContacts()
    .filter(({ id, blockedByUser }) => blockedByUser && id !== OFFICIAL_ASSISTANT_ID)
    .map(({ id }) => id);
  for (const id of blockedMessageManager.getAllActiveFlowIds()) {
    if (!blockedIds.includes(id)) blockedMessageManager.cancelFlow(id);
  }
}

/**
 * Requests messages from roles when the user blocks or unblocks them. Call this hook only once, for
 * the whole app.
 */
export function useBlockedMessage(): void {
  const { profile } = useProfile();
  const { systemPromptExtra } = useCorvelConfig();
  const { refetch: refetchAssets } = useAssets();

  const context = { profile, systemPromptExtra, refetchAssets };
  const latestContext = useRef(context);
  useLayoutEffect(() => {
    latestContext.current = context;
  });

  useEffect(() => {
    blockedMessageManager.setCallbacks(
      (contact, type) => writeBlockedMessage(contact, type, latestContext.current),
      markUserBlocked,
      markUserUnblocked,
    );
  }, []);

  useEffect(() => {
    if (AppState.currentState === 'active') cancelOutdatedFlows();
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active') cancelOutdatedFlows();
    });
    return () => subscription.remove();
  }, []);
}
