import type { ChatGroup } from '@/model';

/** Builds the `group_info` for all events about a group. */
export const buildGroupTrackInfo = ({ id, cid, name }: Pick<ChatGroup, 'id' | 'cid' | 'name'>) => ({
  id: cid || id,
  title: name,
  type: 'GROUP' as const,
});
