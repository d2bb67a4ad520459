import { i18n } from '@/core/i18n';
import type { ChatGroup } from '@/model';
import { removeUndefinedGroupFields } from './updateGroup';
import type { GroupConversation } from './groupApi';

function parseTime(value?: string | number | null): number | undefined {
  const time = value ? new Date(value).getTime() : NaN;
  return Number.isFinite(time) ? time : undefined;
}

const isLastMessageCleared = (
  { clearMessagesTs }: GroupConversation,
  { lastMessageTime }: ChatGroup,
) => !!clearMessagesTs && !!lastMessageTime && lastMessageTime <= clearMessagesTs;

/**
 * Returns the preview of the group's last message. Prefers the preview on this device to the
 * server's preview of the same message, because only the one on this device can be shown in another
 * language.
 */
function chooseLastMessagePreview(
  conversation: GroupConversation,
  storedGroup?: ChatGroup,
): Partial<ChatGroup> {
  const { lastMessagePreview, lastClientMessageTs } = conversation;
  // If another device has cleared the chat, ignore this device's preview, because it shows a
  // deleted message.
  const local =
    storedGroup && isLastMessageCleared(conversation, storedGroup) ? undefined : storedGroup;
  const lastMessageTime = lastClientMessageTs || local?.lastMessageTime;
  const isSameMessage = !!lastMessageTime && lastMessageTime === local?.lastMessageTime;
  const isLocalKept = !lastMessagePreview || isSameMessage;
  return {
    lastMessageTime,
    lastMessage: isLocalKept ? local?.lastMessage : lastMessagePreview,
    lastMessageI18n: isLocalKept ? local?.lastMessageI18n : undefined,
    lastMessageRole: local?.lastMessageRole,
  };
}

/** Returns the fields that the user can change, and that `convertConversationToGroup` overwrites. */
export const getFieldsThatServerOverwrites = ({ id, name, avatar, clearMessagesTs }: ChatGroup) => [
  id,
  name,
  avatar,
  clearMessagesTs,
];

/**
 * Converts a group from the server's list, and keeps the fields that are stored only on this
 * device.
 */
export function convertConversationToGroup(
  conversation: GroupConversation,
  local?: ChatGroup,
): ChatGroup {
  const { cid, name, avatar, backgroundImage, clearMessagesTs } = conversation;
  const createdAt = parseTime(conversation.createdAt) ?? local?.createdAt ?? Date.now();
  return removeUndefinedGroupFields({
    ...local,
    id: local?.id ?? cid,
    cid,
    name: name?.trim() || local?.name || i18n.t('群聊'),
    avatar: avatar ?? local?.avatar,
    avatarAuditRejected: local?.avatarAuditRejected || undefined,
    members: local?.members ?? [],
    createdAt,
    updatedAt: parseTime(conversation.updatedAt) ?? local?.updatedAt ?? createdAt,
    background: backgroundImage ?? local?.background,
    clearMessagesTs: clearMessagesTs || local?.clearMessagesTs,
    ...chooseLastMessagePreview(conversation, local),
  });
}

/**
 * Returns the groups of the server's list, in the same order. Drops all other groups, since they
 * were deleted, for example on another device.
 */
export function mergeGroupConversations(
  groups: ChatGroup[],
  conversations: GroupConversation[],
): ChatGroup[] {
  const byCid = new Map(groups.filter(({ cid }) => cid).map((group) => [group.cid, group]));
  const byId = new Map(groups.map((group) => [group.id, group]));
  return conversations
    .filter(({ type }) => type === 'GROUP')
    .map((conversation) => {
      const { cid } = conversation;
      return convertConversationToGroup(conversation, byCid.get(cid) ?? byId.get(cid));
    });
}
