import { updateGroup } from '@/chat/group/records/updateGroup';
import { deleteGroupOnServerAndDevice } from '@/chat/group/records/deleteGroupOnServerAndDevice';
import { buildGroupTrackInfo, sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import type { ChatGroup } from '@/model';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { isPinned } from '../listConversations';
import { ChatMenu, type SharedChatMenuProps } from './ChatMenu';

const DELETION_TOAST = { id: 'delete-group' };

/** Deletes a group, and shows the user the progress and the result. Never rejects. */
async function deleteGroup(group: ChatGroup): Promise<void> {
  sensorTrack.click('chat_action_click', {
    content_info: { content: 'delete' },
    group_info: buildGroupTrackInfo(group),
  });
  if (group.cid) toast.loading(i18n.t('删除中...'), DELETION_TOAST);
  const isDeleted = await deleteGroupOnServerAndDevice(group.id);
  if (isDeleted) {
    toast.success(i18n.t('解散成功'), DELETION_TOAST);
  } else {
    // `deleteGroupOnServerAndDevice` has already shown the error, so only close the progress toast.
    toast.dismiss(DELETION_TOAST.id);
  }
}

const confirmDeleteGroup = (group: ChatGroup): void =>
  showAlert(i18n.t('确定要解散该群聊？'), i18n.t('所有群成员将退出此群，\n群内聊天记录消失。'), [
    { text: i18n.t('取消'), style: 'cancel' },
    { text: i18n.t('确认'), style: 'destructive', onPress: () => void deleteGroup(group) },
  ]);

/**
 * Pins or unpins a group. The setting is only stored on this device, because the server has no
 * field for it.
 */
function setGroupPinned(group: ChatGroup, pinned: boolean): void {
  updateGroup(group.id, { pinned, pinnedAt: pinned ? Date.now() : undefined });
  const action = pinned ? 'pin' : 'unpin';
  sensorTrack.click('chat_action_click', {
    content_info: { id: group.id, type: action, content: action },
    group_info: buildGroupTrackInfo(group),
  });
}

export function GroupMenu({ group, ...menuProps }: SharedChatMenuProps & { group: ChatGroup }) {
  return (
    <ChatMenu
      {...menuProps}
      name={group.name}
      isPinned={isPinned(group)}
      onPin={(pinned) => setGroupPinned(group, pinned)}
      onDelete={() => confirmDeleteGroup(group)}
    />
  );
}
