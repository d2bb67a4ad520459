import { dismissLocalGroup } from '@/chat/group/records/dismissLocalGroup';
import { buildGroupTrackInfo, sensorTrack } from '@/core/analytics';
import { API_ERROR_TOAST } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import type { ChatGroup } from '@/model';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';

async function dismissGroup(group: ChatGroup): Promise<void> {
  sensorTrack.click('chat_action_click', {
    content_info: { content: 'delete' },
    group_info: buildGroupTrackInfo(group),
  });
  const signal = getSessionSignal();
  if (group.cid) toast.loading(i18n.t('删除中...'), API_ERROR_TOAST);
  // A failure has told the user by itself, and a success takes its place.
  const isDismissed = await dismissLocalGroup(group.id);
  if (signal.aborted) toast.dismiss(API_ERROR_TOAST.id);
  else if (isDismissed) toast.success(i18n.t('解散成功'), API_ERROR_TOAST);
}

export const askToDismissGroup = (group: ChatGroup): void =>
  showAlert(i18n.t('确定要解散该群聊？'), i18n.t('所有群成员将退出此群，\n群内聊天记录消失。'), [
    { text: i18n.t('取消'), style: 'cancel' },
    { text: i18n.t('确认'), style: 'destructive', onPress: () => void dismissGroup(group) },
  ]);
