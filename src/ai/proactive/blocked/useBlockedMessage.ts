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
import type { SendReactionToBlockFunction } from './blockedFlow';
import { blockedMessageManager } from './BlockedMessageManager';
import { letRoleReactToBlockOrUnblock } from './letRoleReactToBlockOrUnblock';

/**
 * Cancels the flows (series of messages) of roles that the user no longer blocks. Unblocking a role
 * does not always cancel its flow, for example if the role has also blocked the user.
 */
function cancelFlowsOfUnblockedRoles(): void {
  const blockedRoles = getContacts().filter(({ blockedByUser }) => blockedByUser);
  blockedMessageManager.cancelFlowsExcept(blockedRoles.map(({ id }) => id));
}

/**
 * Lets roles react when the user blocks or unblocks them. Call this hook only once, for the whole
 * app, while the user is signed in. The reactions end with the session, so this hook does not
 * cancel them.
 */
export function useBlockedMessage(): void {
  const { profile } = useProfile();
  const { systemPromptExtra } = useCorvelConfig();
  const { refetch: refetchAssets } = useAssets();

  // Set the callbacks again whenever the profile or the settings change. Messages that are already
  // scheduled then also use the new values, because they call the newest callbacks.
  useEffect(() => {
    const options = { profile, systemPromptExtra, refetchAssets };
    const sendReaction: SendReactionToBlockFunction = async (role, type) => {
      const outcome = await letRoleReactToBlockOrUnblock(role, type, options);
      if (outcome === 'notNeeded') blockedMessageManager.cancelFlow(role.id);
    };
    blockedMessageManager.setCallbacks(
      sendReaction,
      markUserBlockedByRole,
      markUserUnblockedByRole,
    );
  }, [profile, systemPromptExtra, refetchAssets]);

  useEffect(() => {
    if (AppState.currentState === 'active') cancelFlowsOfUnblockedRoles();
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active') cancelFlowsOfUnblockedRoles();
    });
    return () => subscription.remove();
  }, []);
}
