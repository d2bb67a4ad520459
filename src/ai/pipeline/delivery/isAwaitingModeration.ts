import { getKindsWhere, parseMessageContent, type LocalMessage } from '@/model';

const MEDIA_TYPES = getKindsWhere('isMedia');

/**
 * Whether the message is a text of the user that has not passed moderation yet. Neither the server
 * nor the role may receive it.
 */
export const isAwaitingModeration = ({ role, syncStatus, content }: LocalMessage): boolean =>
  role === 'user' && syncStatus === 'local' && !MEDIA_TYPES.has(parseMessageContent(content).type);
