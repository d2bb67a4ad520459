import { parseMessageContent, type GroupFields } from './parseMessageContent';

const GROUP_FIELD_NAMES: Record<keyof GroupFields, true> = {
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
export const getGroupFields = (content: string): GroupFields =>
  Object.fromEntries(
    Object.entries(parseMessageContent(content)).filter(([name]) =>
      Object.hasOwn(GROUP_FIELD_NAMES, name),
    ),
  );
