import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { queryClient, queryKeys } from '@/core/query';
import { getContacts, getGroupByCid } from '@/core/state';
import {
  parseMessageContent,
  type Contact,
  type GroupMessageFields,
  type LocalMessage,
  type UserProfile,
} from '@/model';

/** The sender of a message: the user, or a role. */
export interface Sender {
  /** The id on this device. */
  id: string;
  /** The id on the server, if the server already knows the role. */
  serverId?: string;
  name?: string;
  avatar?: string | number;
}

/**
 * Returns the sender of a message. Returns undefined for notices in the chat, whose `role` is
 * "system".
 */
export function getMessageSender(
  chatId: string,
  { role, content }: Pick<LocalMessage, 'role' | 'content'>,
): Sender | undefined {
  if (role === 'system') return undefined;
  if (role === 'user') return getUserAsSender();
  if (getGroupByCid(chatId)) {
    const member = getGroupMemberAsSender(chatId, parseMessageContent(content));
    return { ...member, name: member.name || i18n.t('角色') };
  }
  const contact = getContacts().find(({ id }) => id === chatId);
  return contact && toSender(contact);
}

export function findRoleAsSender(id: string | undefined): Sender | undefined {
  if (!id) return undefined;
  const contact = getContacts().find((role) => role.id === id || role.serverId === id);
  return contact && toSender(contact);
}

/**
 * Returns the fields that a group message stores about its sender: the name, the avatar, and the id
 * on this device. `senderId` is the sender's id on the server.
 */
export function getGroupMessageSenderFields(chatId: string, senderId: string): GroupMessageFields {
  if (!getGroupByCid(chatId)) return {};
  const { id, name, avatar } = getGroupMemberAsSender(chatId, { groupSenderId: senderId });
  return {
    groupSenderId: id,
    groupSenderName: name,
    // Store only URLs: a built-in image is a number that changes with each build of the app.
    groupSenderAvatar: typeof avatar === 'string' ? avatar : undefined,
  };
}

/**
 * Returns the fields that a group message stores about the nudged role: its id on this device, its
 * name and its avatar. `target` is the role's id on the server.
 */
export function getNudgedRoleFields(
  chatId: string,
  target: string | undefined,
): GroupMessageFields {
  if (!target || !getGroupByCid(chatId)) return {};
  const { id, name, avatar } = getGroupMemberAsSender(chatId, { groupSenderId: target });
  return {
    groupTargetId: id,
    groupTargetName: name,
    groupTargetAvatar: typeof avatar === 'string' ? avatar : undefined,
  };
}

function getUserAsSender(): Sender {
  const profile = queryClient.getQueryData<UserProfile>([queryKeys.profile]);
  const serverId = getUserId();
  const id = profile?.id || serverId || '';
  return { id, serverId, name: profile?.name, avatar: profile?.avatar };
}

/**
 * Returns the sender of a group message, with the member's current name and the avatar that is
 * stored in the message.
 */
function getGroupMemberAsSender(chatId: string, messageFields: GroupMessageFields): Sender {
  const { groupSenderId: id = '', groupSenderName, groupSenderAvatar } = messageFields;
  const role = findRoleAsSender(id);
  const member = getGroupByCid(chatId)?.members.find(({ roleId }) =>
    [role?.id, id].includes(roleId),
  );
  return {
    id: member?.roleId ?? role?.id ?? id,
    serverId: role?.serverId,
    name: member?.name || role?.name || groupSenderName,
    avatar: groupSenderAvatar || member?.avatar || role?.avatar,
  };
}

const toSender = ({ id, serverId, name, avatar }: Contact): Sender => ({
  id,
  serverId,
  name,
  avatar,
});
