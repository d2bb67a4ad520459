import { mayServerHaveProcessedRequest } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { checkText } from '@/core/moderation/textChecks';
import { atomStore, createAtomResetOnSignOut, getGroups } from '@/core/state';
import { createGroup, getGroupConversations, type NewGroup } from '../records/groupApi';
import type { GroupActionFailure } from './convertSelectedRolesToGroupMembers';

/** A request for a new group whose response was lost. The server may have created the group. */
interface UnconfirmedRequest {
  group: NewGroup;
  /** The server's ids of the groups that existed before the request. */
  existingCids: ReadonlySet<string>;
}

const unconfirmedRequestAtom = createAtomResetOnSignOut<UnconfirmedRequest | undefined>(undefined);

/**
 * Sends the group's name to moderation, and creates the group on the server. Resolves to the
 * group's id on the server, or to the reason why there is no group. Never rejects.
 */
export async function createGroupOnServer(
  group: NewGroup,
): Promise<{ ok: true; cid: string } | GroupActionFailure<'NAME_AUDIT' | 'API' | 'SIGNED_OUT'>> {
  const signal = getSessionSignal();
  try {
    const { isApproved } = await rejectIfAborted(signal, checkText(group.name, 'NICKNAME_INPUT'));
    if (!isApproved) return { ok: false, error: 'NAME_AUDIT' };
    const earlierCid = await rejectIfAborted(signal, findGroupOfEarlierAttempt(group));
    const cid = earlierCid ?? (await rejectIfAborted(signal, requestNewGroup(group)));
    atomStore.set(unconfirmedRequestAtom, undefined);
    return { ok: true, cid };
  } catch (cause) {
    if (signal.aborted) return { ok: false, error: 'SIGNED_OUT' };
    logger.error('[group] createGroup failed', cause);
    return { ok: false, error: 'API', cause };
  }
}

/** Looks for the group on the server if the user has tried to create the same group before. */
async function findGroupOfEarlierAttempt({ members }: NewGroup): Promise<string | undefined> {
  const earlier = atomStore.get(unconfirmedRequestAtom);
  const isSameGroup = JSON.stringify(earlier?.group.members) === JSON.stringify(members);
  return earlier && isSameGroup ? findCreatedGroup(earlier) : undefined;
}

/**
 * Creates the group on the server, and resolves to its id. If the response is lost, looks for the
 * group on the server.
 */
async function requestNewGroup(group: NewGroup): Promise<string> {
  const signal = getSessionSignal();
  const request = { group, existingCids: new Set(getGroups().map(({ cid }) => cid)) };
  try {
    const { cid } = await createGroup(group);
    return cid;
  } catch (error) {
    if (!mayServerHaveProcessedRequest(error) || signal.aborted) throw error;
    atomStore.set(unconfirmedRequestAtom, request);
    const cid = await findCreatedGroup(request).catch(() => undefined);
    if (!cid) throw error;
    return cid;
  }
}

/**
 * Finds the group that a request has created. If another device has created a group with the same
 * name at the same time, this may be the wrong group. This is accepted, since it is rare.
 */
async function findCreatedGroup(request: UnconfirmedRequest): Promise<string | undefined> {
  const { conversations } = await getGroupConversations();
  return conversations.find(
    ({ cid, name }) => name === request.group.name && !request.existingCids.has(cid),
  )?.cid;
}
