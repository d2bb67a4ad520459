import { parseMessageContent, type GroupMessageFields } from './parseMessageContent';

const GROUP_FIELD_NAMES: Record<keyof GroupMessageFields, true> = {
  groupSenderId: true,
  groupSenderName: true,
  groupSenderAvatar: true,
  groupTargetId: true,
  groupTargetName: true,
  groupTargetAvatar: true,
};

/** Returns the fields that only messages in groups have, such as the sender. */
export const getGroupMessageFields = (content: string): GroupMessageFields =>
  Object.fromEntries(
    Object.entries(parseMessageContent(content)).filter(([name]) =>
      Object.hasOwn(GROUP_FIELD_NAMES, name),
    ),
  );
