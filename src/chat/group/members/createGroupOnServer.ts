import { mayServerHaveProcessedRequest } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { checkText } from '@/core/moderation/textChecks';
import { getGroups } from '@/core/state';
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
 * Creates the group, and resolves to its id on the server. If the response is lost, looks for the
 * new group in the server's list, since a second request could create the group twice.
 */
async function createGroupOnce(group: NewGroup): Promise<string> {
  const signal = getSessionSignal();
  // List the existing groups before the request, because a refresh during the request could already
  // add the new group. If the response is lost, the app recognizes the new group because its id is
  // not in this list.
  const existingCids = new Set(getGroups().map(({ cid }) => cid));
  try {
    const { cid } = await createGroup(group);
    return cid;
  } catch (error) {
    if (!mayServerHaveProcessedRequest(error) || signal.aborted) throw error;
    // The response was lost, so search for the new group by its name. If another device has just
    // created a group with the same name, the search may find the wrong group. This is accepted,
    // since it is rare.
    const { conversations } = await getGroupConversations();
    const created = conversations.find(
      ({ cid, name }) => name === group.name && !existingCids.has(cid),
    );
    if (!created) throw error;
    return created.cid;
  }
}
