import { useEffect, useLayoutEffect, useRef } from 'react';
import { AppState } from 'react-native';
import { useAssets } from '@/core/balance';
import { useProfile } from '@/core/profile';
import { useCorvelConfig } from '@/core/remote-config';
import { getContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { roleBlocksUser, roleUnblocksUser } from '../../pipeline/blocking/blockedState';
import { blockedMessageManager } from './BlockedMessageManager';
import { writeBlockedMessage } from './writeBlockedMessage';

/** Only roles that the user still blocks go on writing about it. */
function stopNeedlessFlows(): void {
  const blockedIds = getContacts()
    .filter(({ id, blockedByUser }) => blockedByUser && id !== OFFICIAL_ASSISTANT_ID)
    .map(({ id }) => id);
  for (const id of blockedMessageManager.getAllActiveFlowIds()) {
    if (!blockedIds.includes(id)) blockedMessageManager.cancelFlow(id);
  }
}

/** Lets roles react to being blocked, for as long as the app runs. */
export function useBlockedMessage(): void {
  const { profile } = useProfile();
  const { systemPromptExtra } = useCorvelConfig();
  const { refetch: refetchAssets } = useAssets();

  const context = { profile, systemPromptExtra, refetchAssets };
  const latest = useRef(context);
  useLayoutEffect(() => {
    latest.current = context;
  });

  useEffect(() => {
    blockedMessageManager.setCallbacks(
      (contact, type) => writeBlockedMessage(contact, type, latest.current),
      roleBlocksUser,
      roleUnblocksUser,
    );
  }, []);

  useEffect(() => {
    if (AppState.currentState === 'active') stopNeedlessFlows();
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active') stopNeedlessFlows();
    });
    return () => subscription.remove();
  }, []);
}
