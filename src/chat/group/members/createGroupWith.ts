import { sensorTrack } from '@/core/analytics';
import { mayHaveHappened } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { checkText } from '@/core/moderation/textChecks';
import { getGroups, groupsAtom, store, tempGroupMembersAtom } from '@/core/state';
import type { ChatGroup, PickedRole } from '@/model';
import { createId } from '@/platform/ids';
import { isSourceDeleted } from '@/roles/contacts';
import { createGroup, getGroupConversations, type NewGroup } from '../records/groupApi';
import { GROUP_LIMIT } from '../records/groupConstants';
import { buildDefaultGroupName } from './buildDefaultGroupName';
import { resolveMembers } from './resolveMembers';
import { welcomeMembers } from './welcomeMembers';

export interface Refusal<Reason extends string> {
  ok: false;
  error: Reason;
  /** How a request failed, for `tellOnce`. */
  failure?: unknown;
}

type CreationCheck = { ok: true; activeCount: number } | Refusal<'NO_MEMBERS' | 'LIMIT'>;

interface NewGroupInput {
  userName: string;
  selectedMembers: readonly PickedRole[];
  avatar?: string;
  avatarAuditRejected?: boolean;
}

/** "ENDED": the user has signed out meanwhile. */
type CreationResult =
  { ok: true; group: ChatGroup } | Refusal<'NO_MEMBERS' | 'LIMIT' | 'NAME_AUDIT' | 'API' | 'ENDED'>;

export function canCreateGroup(selected: readonly PickedRole[]): CreationCheck {
  if (selected.length === 0) return { ok: false, error: 'NO_MEMBERS' };
  const activeCount = getGroups().filter(({ deleted }) => !deleted).length;
  return activeCount < GROUP_LIMIT ? { ok: true, activeCount } : { ok: false, error: 'LIMIT' };
}

/** The server may have made the group although its answer was lost; a second one would double it. */
async function createOnServer(group: NewGroup): Promise<string> {
  const signal = getSessionSignal();
  // Its answer lost, the new group may still come with the list that the chats are shown from.
  const known = new Set(getGroups().map(({ cid }) => cid));
  try {
    return (await createGroup(group)).cid;
  } catch (error) {
    if (!mayHaveHappened(error) || signal.aborted) throw error;
    const { conversations } = await getGroupConversations();
    const made = conversations.find(({ cid, name }) => name === group.name && !known.has(cid));
    if (!made) throw error;
    return made.cid;
  }
}

/** Makes a group of the chosen roles and the user, here and on the server. */
export async function createGroupWith({
  userName,
  selectedMembers,
  avatar,
  avatarAuditRejected,
}: NewGroupInput): Promise<CreationResult> {
  const check = canCreateGroup(selectedMembers);
  if (!check.ok) return check;
  const signal = getSessionSignal();
  const fail = (reason: string, details: unknown): CreationResult => {
    if (signal.aborted) return { ok: false, error: 'ENDED' };
    logger.error(`[group] ${reason}`, details);
    return { ok: false, error: 'API', failure: details };
  };

  const { members, serverMembers, roles } = resolveMembers(selectedMembers);
  const ids = { selectedMemberIds: selectedMembers.map(({ id }) => id) };
  if (roles.some(isSourceDeleted)) return fail('createGroup source-deleted member', ids);
  if (!serverMembers) return fail('createGroup missing member serverId', ids);

  const name = buildDefaultGroupName(members, userName);
  try {
    const { isApproved } = await checkText(name, 'NICKNAME_INPUT');
    if (!isApproved) return { ok: false, error: 'NAME_AUDIT' };
  } catch (error) {
    return fail('name audit failed', error);
  }
  if (signal.aborted) return { ok: false, error: 'ENDED' };
  let cid: string;
  try {
    cid = await createOnServer({ name, ...(avatar && { avatar }), members: serverMembers });
  } catch (error) {
    return fail('createGroup api failed', error);
  }
  if (signal.aborted) return { ok: false, error: 'ENDED' };

  const now = getServerTime();
  const group: ChatGroup = {
    id: createId(),
    cid,
    name,
    ...(avatar && { avatar }),
    ...(avatarAuditRejected && { avatarAuditRejected }),
    members,
    createdAt: now,
    updatedAt: now,
    memorySyncEnabled: true,
    kickoffPending: true,
  };
  // The server's list may have brought it already, without all that only this device knows.
  store.set(groupsAtom, (groups) => [group, ...groups.filter((one) => one.cid !== cid)]);
  store.set(tempGroupMembersAtom, []);
  sensorTrack.click('group_create_success', {
    event_info: {
      current_page_name: 'GROUP_SELECT_MEMBERS',
      member_count: members.length,
      total_group_count: check.activeCount + 1,
    },
  });
  await welcomeMembers(group, members, now);
  return { ok: true, group };
}
