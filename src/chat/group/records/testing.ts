import type { ChatGroup } from '@/model';

/** A group whose id on the server differs from its id on this device. */
export const testGroup: ChatGroup = {
  id: 'local',
  cid: 'conversation',
  name: 'Picnic',
  members: [],
  createdAt: 1,
  updatedAt: 1,
};
