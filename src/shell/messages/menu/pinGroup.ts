import { changeGroup } from '@/chat/group/records/changeGroup';
import { buildGroupTrackInfo, sensorTrack } from '@/core/analytics';
import type { ChatGroup } from '@/model';

/** Moves a group to the top, or back among the others, on this device. */
export function setGroupPinned(group: ChatGroup, pinned: boolean): void {
  changeGroup(group.id, { pinned, pinnedAt: pinned ? Date.now() : undefined });
  const action = pinned ? 'pin' : 'unpin';
  sensorTrack.click('chat_action_click', {
    content_info: { id: group.id, type: action, content: action },
    group_info: buildGroupTrackInfo(group),
  });
}
