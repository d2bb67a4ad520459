import type { ChatGroup } from '@/model';

/** Builds the `group_info` property of analytics events about a group chat. */
export const buildGroupTrackInfo = ({ id, cid, name }: Pick<ChatGroup, 'id' | 'cid' | 'name'>) => ({
  id: cid || id,
  title: name,
  type: 'GROUP' as const,
});
