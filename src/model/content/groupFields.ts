import { parseMessageContent, type GroupMessageFields } from './parseMessageContent';

const GROUP_FIELD_NAMES: Record<keyof GroupMessageFields, true> = {
  groupSenderId: true,
  groupSenderName: true,
  groupSenderAvatar: true,
  groupTargetId: true,
  groupTargetName: true,
  groupTargetAvatar: true,
};

/**
 * Returns the fields that a message has only in groups. Copy them when the rest of the content is
 * replaced.
 */
export const getGroupMessageFields = (content: string): GroupMessageFields =>
  Object.fromEntries(
    Object.entries(parseMessageContent(content)).filter(([name]) =>
      Object.hasOwn(GROUP_FIELD_NAMES, name),
    ),
  );
