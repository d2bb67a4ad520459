import { getServerTime } from '@/core/api/serverTime';
import type { LocalMessage, MessageRole } from '@/model';
import { createId } from '@/platform/ids';

/** Creates a message with a new id and the current server time. */
export const createMessage = (
  role: MessageRole,
  content: string,
  extra?: Partial<LocalMessage>,
): LocalMessage => ({ role, content, ...extra, id: createId(), createdAt: getServerTime() });
