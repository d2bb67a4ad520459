import type { ChatGroup } from '@/model';

/** A group that the server knows under another id. */
export const picnic: ChatGroup = {
  id: 'local',
  cid: 'conversation',
  name: 'Picnic',
  members: [],
  createdAt: 1,
  updatedAt: 1,
};
