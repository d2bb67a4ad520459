import { readContent, type GroupFields } from './readContent';

const NAMES: Record<keyof GroupFields, true> = {
  groupSenderId: true,
  groupSenderName: true,
  groupSenderAvatar: true,
  groupTargetId: true,
  groupTargetName: true,
  groupTargetAvatar: true,
};

/** Those of a stored content. They remain when the message comes to say something else. */
export const getGroupFields = (content: string): GroupFields =>
  Object.fromEntries(
    Object.entries(readContent(content)).filter(([name]) => Object.hasOwn(NAMES, name)),
  );
