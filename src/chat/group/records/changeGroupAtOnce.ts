import { changeAtOnce } from '@/core/events';
import { getGroupById } from '@/core/state';
import type { ChatGroup } from '@/model';
import { changeGroup } from './changeGroup';

/** Changes a group here at once, and back again when the server refuses; see `changeAtOnce`. */
export const changeGroupAtOnce = (
  groupId: string,
  changes: Partial<ChatGroup>,
  send: () => Promise<void>,
): Promise<boolean> =>
  changeAtOnce<ChatGroup>(`group ${groupId}`, changes, {
    read: () => getGroupById(groupId),
    show: (fields) => changeGroup(groupId, { ...fields, updatedAt: Date.now() }),
    send,
  });
