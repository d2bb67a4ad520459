import { useRef, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useProfile } from '@/core/profile';
import { getGroupById } from '@/core/state';
import type { PickedRole } from '@/model';
import { toast } from '@/platform/toast';
import { openChat } from '@/roles/openChat';
import { goBackOrToTabs, useScreenWork } from '@/ui/kit';
import type { useGroupAvatarAudit } from '../avatar/useGroupAvatarAudit';
import { GROUP_LIMIT, GROUP_SELF_MEMBER_ID } from '../records/groupConstants';
import { canCreateGroup, createGroupWith } from './createGroupWith';
import { inviteMembers } from './inviteMembers';

const LONG = { duration: 3000 };

const enter = (groupId: string) => openChat(groupId, { isGroup: true, replaces: true });

interface ConfirmedMembersOptions {
  /** The group that the roles are invited into; without it they form a new one. */
  groupId?: string;
  overLimitToast: string;
  auditGroupAvatar: ReturnType<typeof useGroupAvatarAudit>['auditGroupAvatar'];
}

/** What becomes of the roles that the user has chosen for a group. */
export function useConfirmedMembers({
  groupId,
  overLimitToast,
  auditGroupAvatar,
}: ConfirmedMembersOptions) {
  const { t } = useTranslation();
  const { profile } = useProfile();
  const [isBusy, setIsBusy] = useState(false);
  // A quick second press comes before the first one is drawn.
  const isWorking = useRef(false);
  const begin = useScreenWork();

  const tellGroupLimit = () =>
    toast(t('最多拥有{{count}}个群聊，可删除已有群聊后重新创建~', { count: GROUP_LIMIT }), LONG);

  const create = async (selectedMembers: PickedRole[]) => {
    const signal = getSessionSignal();
    const { isHere } = begin();
    const picture = await auditGroupAvatar([
      ...selectedMembers.map(({ id, avatar }) => ({ id, avatar })),
      { id: GROUP_SELF_MEMBER_ID, avatar: profile.avatar },
    ]);
    if (signal.aborted) return;
    const result = await createGroupWith({
      userName: profile.name || t('我'),
      selectedMembers,
      avatar: picture.avatar,
      // A picture that the line was too slow for is made when the group is open.
      avatarAuditRejected: picture.isRefused,
    });
    if (result.ok) {
      if (isHere()) await enter(result.group.id);
    } else if (result.error === 'LIMIT') tellGroupLimit();
    else if (result.error === 'NAME_AUDIT') toast.error(t('群名称需要调整'));
    else if (result.error === 'API') tellOnce(result.failure, t('创建失败，请稍后重试'));
  };

  const invite = async (id: string, selectedMembers: PickedRole[]) => {
    const { isHere } = begin();
    const result = await inviteMembers({ groupId: id, selectedMembers });
    if (result.ok) {
      if (isHere()) goBackOrToTabs();
      return;
    }
    if (result.error === 'LIMIT') toast(overLimitToast, LONG);
    else if (result.error === 'API') tellOnce(result.failure, t('邀请失败，请稍后重试'));
  };

  const work = async (run: () => Promise<void>) => {
    isWorking.current = true;
    setIsBusy(true);
    try {
      await run();
    } finally {
      isWorking.current = false;
      setIsBusy(false);
    }
  };

  const confirm = async (
    selection: PickedRole[],
    { currentPageName }: { currentPageName?: string },
  ): Promise<void> => {
    sensorTrack.click('confirm_role_click', {
      content_info: { content: 'confirm' },
      event_info: { current_page_name: currentPageName },
    });
    if (isWorking.current) return;
    if (groupId) {
      if (getGroupById(groupId)) await work(() => invite(groupId, selection));
      else toast.error(t('邀请失败，请稍后重试'));
      return;
    }
    const check = canCreateGroup(selection);
    if (check.ok) await work(() => create(selection));
    else if (check.error === 'LIMIT') tellGroupLimit();
  };

  return { isBusy, confirm };
}
