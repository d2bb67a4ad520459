import { i18n } from '@/core/i18n';
import { getUserId } from '@/core/profile';
import { queryClient, queryKeys } from '@/core/query';
import { getContacts, getGroupByCid } from '@/core/state';
import {
  readContent,
  type Contact,
  type GroupFields,
  type LocalMessage,
  type UserProfile,
} from '@/model';

/** Who wrote a message, as far as the device knows. */
export interface Sender {
  /** A role's id on this device, or the user's. */
  id: string;
  /** As whom the server knows the sender, once it does. */
  serverId?: string;
  name?: string;
  avatar?: string | number;
}

/** The user, the chat's one role, or a member of the group. The chat's own notes have no sender. */
export function getSender(
  chatId: string,
  { role, content }: Pick<LocalMessage, 'role' | 'content'>,
): Sender | undefined {
  if (role === 'system') return undefined;
  if (role === 'user') return getUser();
  if (getGroupByCid(chatId)) {
    const member = getMember(chatId, readContent(content));
    return { ...member, name: member.name || i18n.t('角色') };
  }
  const contact = getContacts().find(({ id }) => id === chatId);
  return contact && toSender(contact);
}

/** A role by its id here or on the server. */
export function findRole(id: string | undefined): Sender | undefined {
  const contact = getContacts().find((one) => id && (one.id === id || one.serverId === id));
  return contact && toSender(contact);
}

/** What a group's message keeps of the member whom the server names as its sender. */
export function getSenderFields(chatId: string, senderId: string): GroupFields {
  if (!getGroupByCid(chatId)) return {};
  const { id, name, avatar } = getMember(chatId, { groupSenderId: senderId });
  return {
    groupSenderId: id,
    groupSenderName: name,
    // The number of a picture that is built in changes with the next build.
    groupSenderAvatar: typeof avatar === 'string' ? avatar : undefined,
  };
}

/** What a tap in a group keeps of the member whom the server names as its target. */
export function getTargetFields(chatId: string, target: string | undefined): GroupFields {
  if (!target || !getGroupByCid(chatId)) return {};
  const { id, name, avatar } = getMember(chatId, { groupSenderId: target });
  return {
    groupTargetId: id,
    groupTargetName: name,
    groupTargetAvatar: typeof avatar === 'string' ? avatar : undefined,
  };
}

function getUser(): Sender {
  const profile = queryClient.getQueryData<UserProfile>([queryKeys.profile]);
  const serverId = getUserId();
  const id = profile?.id || serverId || '';
  return { id, serverId, name: profile?.name, avatar: profile?.avatar };
}

/** The name is the present one, and the picture that which the member had when it spoke. */
function getMember(chatId: string, said: GroupFields): Sender {
  const { groupSenderId: id = '', groupSenderName, groupSenderAvatar } = said;
  const role = findRole(id);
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
