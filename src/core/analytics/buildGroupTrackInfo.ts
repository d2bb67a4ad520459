import type { ChatGroup } from '@/model';

/** The `group_info` of every event about a group. */
export const buildGroupTrackInfo = ({ id, cid, name }: Pick<ChatGroup, 'id' | 'cid' | 'name'>) => ({
  id: cid || id,
  title: name,
  type: 'GROUP' as const,
});
