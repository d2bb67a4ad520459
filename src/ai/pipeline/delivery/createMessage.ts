import { getServerTime } from '@/core/api/serverTime';
import type { LocalMessage, MessageRole } from '@/model';
import { createId } from '@/platform/ids';

export const createMessage = (
  role: MessageRole,
  content: string,
  extra?: Partial<LocalMessage>,
): LocalMessage => ({ role, content, ...extra, id: createId(), createdAt: getServerTime() });
