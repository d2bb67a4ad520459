import { i18n } from '@/core/i18n';
import { parseMessageContent, type Contact, type LocalMessage } from '@/model';

/** The role id of messages that do not name their sender. */
const FALLBACK_GROUP_MEMBER_ID = 'group-ai';

/**
 * Returns the role to show beside a message: the member who has written it, or the member whom the
 * user has nudged. The returned role has its current name, but the avatar from the time of the
 * message.
 */
export function getRoleShownAsMessageSender(
  { role, content }: Pick<LocalMessage, 'role' | 'content'>,
  roles: readonly Contact[],
  cid: string,
): Contact | undefined {
  if (role === 'system') return undefined;
  const action = parseMessageContent(content);
  if (role === 'user') {
    const { groupTargetId, groupTargetName, groupTargetAvatar } = action;
    if (action.type !== 'tap' || !groupTargetName) return undefined;
    return {
      id: groupTargetId || FALLBACK_GROUP_MEMBER_ID,
      name: groupTargetName,
      avatar: groupTargetAvatar,
      cid,
    };
  }
  const { groupSenderId, groupSenderName, groupSenderAvatar } = action;
  const speaker = groupSenderId ? roles.find(({ id }) => id === groupSenderId) : undefined;
  return {
    ...speaker,
    id: groupSenderId || FALLBACK_GROUP_MEMBER_ID,
    name: speaker?.name || groupSenderName || i18n.t('角色'),
    avatar: groupSenderAvatar || speaker?.avatar,
    cid,
  };
}
