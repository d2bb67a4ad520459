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

/** Stops the messages of roles that the user has unblocked, for example on another device. */
function cancelOutdatedFlows(): void {
  const blockedRoles = getContacts().filter(
    ({ id, blockedByUser }) => blockedByUser && id !== OFFICIAL_ASSISTANT_ID,
  );
  blockedMessageManager.cancelFlowsExcept(blockedRoles.map(({ id }) => id));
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

  // This effect needs no cleanup function: a sign-out stops the messages of all blocked roles, and
  // the next mount replaces the callbacks.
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
