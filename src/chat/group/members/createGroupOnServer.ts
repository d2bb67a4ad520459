import { mayServerHaveProcessedRequest } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { checkText } from '@/core/moderation/textChecks';
import { atomStore, createAtomResetOnSignOut, getGroups } from '@/core/state';
import { createGroup, getGroupConversations, type NewGroup } from '../records/groupApi';
import type { GroupActionFailure } from './convertSelectedRolesToGroupMembers';

/**
 * Sends the group's name to moderation, and creates the group on the server. Resolves to the
 * group's id on the server, or to the reason why there is no group. Never rejects.
 */
export async function createGroupOnServer(
  group: NewGroup,
): Promise<{ ok: true; cid: string } | GroupActionFailure<'NAME_AUDIT' | 'API' | 'ENDED'>> {
  const signal = getSessionSignal();
  try {
    const { isApproved } = await rejectIfAborted(signal, checkText(group.name, 'NICKNAME_INPUT'));
    if (!isApproved) return { ok: false, error: 'NAME_AUDIT' };
    const cid = await rejectIfAborted(signal, createGroupOnce(group));
    return { ok: true, cid };
  } catch (failure) {
    if (signal.aborted) return { ok: false, error: 'ENDED' };
    logger.error('[group] createGroup failed', failure);
    return { ok: false, error: 'API', failure };
  }
}

/**
 * A group that the server may have created, although the response was lost. `existingCids` are the
 * server's ids of the groups that existed before the request.
 */
const unconfirmedCreationAtom = createAtomResetOnSignOut<
  { group: NewGroup; existingCids: ReadonlySet<string> } | undefined
>(undefined);

/**
 * Creates the group, unless an earlier attempt has created it and only the response was lost.
 * Resolves to the group's id on the server.
 */
async function createGroupOnce(group: NewGroup): Promise<string> {
  const cidFromEarlierAttempt = await findUnconfirmedGroup(group);
  const cid = cidFromEarlierAttempt ?? (await createOrFindGroup(group));
  atomStore.set(unconfirmedCreationAtom, undefined);
  return cid;
}

/**
 * Creates the group on the server. If the response is lost, looks for the group there, and records
 * the request, so that the next attempt can look for the group again.
 */
async function createOrFindGroup(group: NewGroup): Promise<string> {
  const signal = getSessionSignal();
  const existingCids = new Set(getGroups().map(({ cid }) => cid));
  try {
    const { cid } = await createGroup(group);
    return cid;
  } catch (error) {
    if (!mayServerHaveProcessedRequest(error) || signal.aborted) throw error;
    atomStore.set(unconfirmedCreationAtom, { group, existingCids });
    const cid = await findUnconfirmedGroup(group).catch(() => undefined);
    if (!cid) throw error;
    return cid;
  }
}

/**
 * If the response to an earlier request for this group was lost, looks for the group on the server.
 * Resolves to undefined if there is no such request or group. Rejects if the server cannot be
 * reached.
 */
async function findUnconfirmedGroup({ name, members }: NewGroup): Promise<string | undefined> {
  const unconfirmed = atomStore.get(unconfirmedCreationAtom);
  // Compare the members, because different groups can have the same name: long names are truncated.
  const isSameGroup = JSON.stringify(unconfirmed?.group.members) === JSON.stringify(members);
  if (!unconfirmed || !isSameGroup) return undefined;
  const { conversations } = await getGroupConversations();
  // If another device has just created a group with the same name, this may be the wrong group. This
  // is accepted, since it is rare.
  const created = conversations.find(
    (conversation) => conversation.name === name && !unconfirmed.existingCids.has(conversation.cid),
  );
  return created?.cid;
}
