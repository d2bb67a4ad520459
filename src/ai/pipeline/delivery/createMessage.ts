import { getServerTime } from '@/core/api/serverTime';
import type { LocalMessage, MessageSenderType } from '@/model';
import { createId } from '@/platform/ids';

export const createMessage = (
  role: MessageSenderType,
  content: string,
  extra?: Partial<LocalMessage>,
): LocalMessage => ({ role, content, ...extra, id: createId(), createdAt: getServerTime() });
