import { apiClient } from '@/core/api';

const CONVERSATIONS_PATH = '/v1/chat/conversations';

/** A conversation in the server's list. `getGroupConversations` only requests the type "GROUP". */
export interface GroupConversation {
  cid: string;
  type: 'PRIVATE' | 'GROUP' | 'OFFICIAL' | 'CHANNEL';
  name?: string | null;
  avatar?: string | null;
  createdAt?: string | number | null;
  updatedAt?: string | number | null;
  lastClientMessageTs?: number | null;
  lastMessagePreview?: string | null;
  backgroundImage?: string | null;
  clearMessagesTs?: number | null;
}

/** A role to add to a group. `memberId` is the role's id on the server. */
export interface NewGroupMember {
  memberId: string;
  memberType: 'BOT';
}

/** "INACTIVE" members have left the group, for example because their role was deleted. */
type GroupMemberStatus = 'ACTIVE' | 'INACTIVE';

/** A member in the server's list. Roles have the type "BOT". */
export interface GroupMemberRecord {
  memberId: string;
  memberType: 'BOT' | 'USER';
  nickname?: string | null;
  status: GroupMemberStatus;
}

export interface NewGroup {
  name: string;
  avatar?: string;
  members: NewGroupMember[];
}

export const createGroup = (body: NewGroup): Promise<{ cid: string }> =>
  apiClient.post(`${CONVERSATIONS_PATH}/create/group`, body);

/** Deletes a group. Rejects if the group no longer exists, but then shows the user no error. */
export const dismissGroup = (cid: string): Promise<unknown> =>
  apiClient.post(
    `${CONVERSATIONS_PATH}/manage/dismiss`,
    { cid },
    { hideErrorStatuses: [404, 410] },
  );

export const getGroupConversations = (): Promise<{ conversations: GroupConversation[] }> =>
  apiClient.get(`${CONVERSATIONS_PATH}/query/list`, { type: 'GROUP' });

/**
 * Fetches up to `limit` members of a group. There is no second page, since groups have only a few
 * members (`GROUP_MEMBER_LIMIT`).
 */
export const getGroupMembers = (
  cid: string,
  query: { limit?: number; status?: GroupMemberStatus } = {},
): Promise<{ members: GroupMemberRecord[] }> =>
  apiClient.get(`${CONVERSATIONS_PATH}/members/members`, { cid, ...query });

export const addGroupMembers = (cid: string, members: NewGroupMember[]): Promise<unknown> =>
  apiClient.post(`${CONVERSATIONS_PATH}/members/members`, { cid, members });

type GroupInfoUpdate = { cid: string } & ({ name: string } | { avatar: string });

/**
 * Changes the name or the avatar of a group. If the response is lost, the request can be repeated
 * safely.
 */
const updateGroupInfo = (body: GroupInfoUpdate): Promise<unknown> =>
  apiClient.put(`${CONVERSATIONS_PATH}/manage/info`, body, { isRepeatable: true });

export const renameGroup = (cid: string, name: string) => updateGroupInfo({ cid, name });

export const updateGroupAvatar = (cid: string, avatar: string) => updateGroupInfo({ cid, avatar });

/**
 * A placeholder that sends nothing, because the backend cannot receive reports about groups yet.
 * Callers must also send an analytics event, which is the only way to report a group for now.
 */
export const reportGroup = (_cid: string, _report: unknown): Promise<{ success: true }> =>
  Promise.resolve({ success: true });
