import { i18n } from '@/core/i18n';
import type { ChatGroup } from '@/model';
import { dropAbsentFields } from './changeGroup';
import type { GroupConversation } from './groupApi';

/** In milliseconds. An empty or unreadable time counts as none. */
function readTime(value?: string | number | null): number | undefined {
  const time = value ? new Date(value).getTime() : NaN;
  return Number.isFinite(time) ? time : undefined;
}

const isCleared = ({ clearMessagesTs }: GroupConversation, { lastMessageTime }: ChatGroup) =>
  !!clearMessagesTs && !!lastMessageTime && lastMessageTime <= clearMessagesTs;

/** When both speak of the same message, the device's own preview of it says more. */
function mergePreview(conversation: GroupConversation, known?: ChatGroup): Partial<ChatGroup> {
  const { lastMessagePreview, lastClientMessageTs } = conversation;
  // The history may have been cleared on another device.
  const local = known && isCleared(conversation, known) ? undefined : known;
  const lastMessageTime = lastClientMessageTs || local?.lastMessageTime;
  const isSameMessage = !!lastMessageTime && lastMessageTime === local?.lastMessageTime;
  const keepsLocal = !lastMessagePreview || isSameMessage;
  return {
    lastMessageTime,
    lastMessage: keepsLocal ? local?.lastMessage : lastMessagePreview,
    lastMessageI18n: keepsLocal ? local?.lastMessageI18n : undefined,
    lastMessageRole: local?.lastMessageRole,
  };
}

/** The server's record of a group, with what only the device knows of it. */
export function convertConversationToGroup(
  conversation: GroupConversation,
  local?: ChatGroup,
): ChatGroup {
  const { cid, name, avatar, backgroundImage, clearMessagesTs } = conversation;
  const createdAt = readTime(conversation.createdAt) ?? local?.createdAt ?? Date.now();
  return dropAbsentFields({
    ...local,
    id: local?.id ?? cid,
    cid,
    name: name?.trim() || local?.name || i18n.t('群聊'),
    avatar: avatar ?? local?.avatar,
    avatarAuditRejected: local?.avatarAuditRejected || undefined,
    members: local?.members ?? [],
    createdAt,
    updatedAt: readTime(conversation.updatedAt) ?? local?.updatedAt ?? createdAt,
    background: backgroundImage ?? local?.background,
    clearMessagesTs: clearMessagesTs || local?.clearMessagesTs,
    ...mergePreview(conversation, local),
  });
}

/** The groups that the server lists, in its order. */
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
