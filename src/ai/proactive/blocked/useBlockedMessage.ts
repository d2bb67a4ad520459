import { useEffect } from 'react';
import { AppState } from 'react-native';
import { useAssets } from '@/core/balance';
import { useProfile } from '@/core/profile';
import { useCorvelConfig } from '@/core/remote-config';
import { getContacts } from '@/core/state';
import {
  markUserBlockedByRole,
  markUserUnblockedByRole,
} from '../../pipeline/blocking/blockedState';
import { blockedMessageManager } from './BlockedMessageManager';
import { letRoleReactToBeingBlocked } from './letRoleReactToBeingBlocked';

/**
 * Stops the messages in which roles react to being blocked, if the user has unblocked these roles
 * in the meantime, for example on another device.
 */
function cancelMessagesOfUnblockedRoles(): void {
  const blockedRoles = getContacts().filter(({ blockedByUser }) => blockedByUser);
  blockedMessageManager.cancelFlowsExcept(blockedRoles.map(({ id }) => id));
}

/**
 * Provides `blockedMessageManager` with the functions that let roles react when the user blocks or
 * unblocks them. Call this hook only once, for the whole app.
 */
export function useBlockedMessage(): void {
  const { profile } = useProfile();
  const { systemPromptExtra } = useCorvelConfig();
  const { refetch: refetchAssets } = useAssets();

  // Pass functions that use the latest profile and settings. The manager also calls these functions
  // for messages that are already scheduled.
  useEffect(() => {
    const context = { profile, systemPromptExtra, refetchAssets };
    blockedMessageManager.setCallbacks(
      async (contact, type) => {
        const outcome = await letRoleReactToBeingBlocked(contact, type, context);
        if (outcome === 'notNeeded') blockedMessageManager.cancelFlow(contact.id);
      },
      markUserBlockedByRole,
      markUserUnblockedByRole,
    );
  }, [profile, systemPromptExtra, refetchAssets]);

  useEffect(() => {
    if (AppState.currentState === 'active') cancelMessagesOfUnblockedRoles();
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active') cancelMessagesOfUnblockedRoles();
    });
    return () => subscription.remove();
  }, []);
}
