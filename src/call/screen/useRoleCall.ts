import { useProfile } from '@/core/profile';
import { configAtom, momentsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { useTrtcCall, type TrtcCall } from '../run';

/** The call with a role, which begins as soon as it may. */
export function useRoleCall(contact: Contact, mayBegin: boolean): TrtcCall {
  const { profile } = useProfile();
  return useTrtcCall({
    botId: contact.serverId || contact.id,
    autoJoin: mayBegin,
    contact,
    profile,
    moments: useAtomValue(momentsAtom),
    config: useAtomValue(configAtom),
  });
}
