import { getMessageKindsWith, parseMessageContent, type LocalMessage } from '@/model';

const MEDIA_MESSAGE_KINDS = getMessageKindsWith('isMedia');

/**
 * Whether the message is a text of the user that has not passed moderation yet. Such a text must
 * not reach the server or the role.
 */
export const isAwaitingModeration = ({ role, syncStatus, content }: LocalMessage): boolean =>
  role === 'user' &&
  syncStatus === 'local' &&
  !MEDIA_MESSAGE_KINDS.has(parseMessageContent(content).type);
