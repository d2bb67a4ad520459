import { i18n } from '@/core/i18n';
import { readContent, type Contact, type LocalMessage } from '@/model';

/** Whoever is about a message that does not say who. */
const UNKNOWN_ID = 'group-ai';

/**
 * Whom the row of a message is about: the member who spoke, or whom the user tapped. A member bears
 * its present name and the picture that it had when it spoke.
 */
export function getRowContact(
  { role, content }: Pick<LocalMessage, 'role' | 'content'>,
  roles: readonly Contact[],
  cid: string,
): Contact | undefined {
  if (role === 'system') return undefined;
  const action = readContent(content);
  if (role === 'user') {
    const { groupTargetId, groupTargetName, groupTargetAvatar } = action;
    if (action.type !== 'tap' || !groupTargetName) return undefined;
    return {
      id: groupTargetId || UNKNOWN_ID,
      name: groupTargetName,
      avatar: groupTargetAvatar,
      cid,
    };
  }
  const { groupSenderId, groupSenderName, groupSenderAvatar } = action;
  const speaker = groupSenderId ? roles.find(({ id }) => id === groupSenderId) : undefined;
  return {
    ...speaker,
    id: groupSenderId || UNKNOWN_ID,
    name: speaker?.name || groupSenderName || i18n.t('角色'),
    avatar: groupSenderAvatar || speaker?.avatar,
    cid,
  };
}
