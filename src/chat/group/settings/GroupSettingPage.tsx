import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { buildGroupTrackInfo, sensorTrack } from '@/core/analytics';
import { logger, runInBackground } from '@/core/diagnostics';
import { useRouteParams } from '@/core/routes';
import { store, tempGroupMembersAtom } from '@/core/state';
import type { ChatGroup } from '@/model';
import { toast } from '@/platform/toast';
import {
  BottomSafeAreaView,
  goBackOrToTabs,
  Navbar,
  useScreenTask,
  type ScreenTask,
} from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { ReportModal, type ReportReasonId } from '../../report/ReportModal';
import { SettingsCard } from '../../settings/rows/SettingsCard';
import { SettingsBackgroundImage } from '../../settings/SettingsBackgroundImage';
import { dismissLocalGroup } from '../records/dismissLocalGroup';
import { reportGroup } from '../records/groupApi';
import { useMemberRefresh } from '../records/useMemberRefresh';
import { GroupScreen } from '../screen/GroupScreen';
import { useGroupPageView } from '../screen/useGroupPageView';
import { useSingleTask } from '../useSingleTask';
import { clearGroupHistory } from './clearGroupHistory';
import { DismissGroupConfirmModal } from './DismissGroupConfirmModal';
import { GroupIdentityRow } from './GroupIdentityRow';
import { GroupAppearanceRows } from './GroupAppearanceRows';
import { GroupMemberGrid } from './GroupMemberGrid';
import { GroupRow } from './GroupRow';
import { useSwitchTracking } from './groupSwitches';
import { GroupSwitchRows } from './GroupSwitchRows';

export function GroupSettingPage() {
  const { id = '' } = useRouteParams<{ id: string }>();
  const { chatBackground } = useTheme().colors;
  return (
    <View className="flex-1" style={{ backgroundColor: rgbToHex(chatBackground) }}>
      <GroupScreen key={id} id={id}>
        {(group) => <GroupSettings group={group} />}
      </GroupScreen>
    </View>
  );
}

/**
 * Asks for confirmation before running `work`. The dialog stays open, with disabled buttons, until
 * the work has ended.
 */
function useConfirmedWork(work: (screen: ScreenTask) => Promise<void>) {
  const [isAsking, setIsAsking] = useState(false);
  const { isBusy, run } = useSingleTask();
  const begin = useScreenTask();

  const confirm = async () => {
    try {
      await work(begin());
    } finally {
      setIsAsking(false);
    }
  };
  return {
    ask: () => setIsAsking(true),
    dialog: {
      visible: isAsking,
      isBusy,
      onConfirm: () =>
        runInBackground(run(confirm), { module: 'group', operation: 'useConfirmedWork' }),
      onClose: () => {
        if (!isBusy) setIsAsking(false);
      },
    },
  };
}

function GroupSettings({ group }: { group: ChatGroup }) {
  const { t } = useTranslation();
  const { id, cid, background } = group;
  const groupInfo = buildGroupTrackInfo(group);
  const [isReporting, setIsReporting] = useState(false);
  useGroupPageView(id, '/chat/group/setting');
  useSwitchTracking(id);
  const areMembersKnown = useMemberRefresh(id, cid);

  const track = (content: string, type?: string) =>
    sensorTrack.click('edit_group_click', {
      content_info: { content, type },
      group_info: groupInfo,
    });
  const invite = () => {
    track('invite_members');
    store.set(tempGroupMembersAtom, []);
    router.push({ pathname: '/chat/group/select-members', params: { groupId: id } });
  };
  const clearAction = useConfirmedWork(async ({ isStillCurrent }) => {
    track('clear_chat_history');
    const isCleared = await clearGroupHistory(id);
    if (!isCleared) return;
    toast.success(t('清空聊天记录成功'));
    if (isStillCurrent()) goBackOrToTabs();
  });
  const dismissAction = useConfirmedWork(async ({ isStillCurrent }) => {
    track('remove_chat_group');
    const isDismissed = await dismissLocalGroup(id);
    if (!isDismissed) return;
    toast.success(t('解散成功'));
    if (isStillCurrent()) router.dismissTo('/(tabs)');
  });
  const report = (reason: ReportReasonId) => {
    track('report', reason);
    if (!cid) return;
    reportGroup(cid, reason).catch((error: unknown) =>
      logger.warning('[group] reportGroup failed', error),
    );
  };

  const card = { hasBackgroundImage: Boolean(background) };
  const row = { group, groupInfo };
  return (
    <>
      {background ? <SettingsBackgroundImage background={background} /> : null}
      <Navbar transparent transparentAtAndroid title={t('群聊设置')} />
      <ScrollView contentContainerClassName="gap-5 px-4 pb-8 pt-2">
        <GroupMemberGrid
          members={group.members}
          areMembersLoaded={areMembersKnown || group.members.length > 0}
          onInvite={invite}
        />
        <SettingsCard {...card}>
          <GroupIdentityRow {...row} />
        </SettingsCard>
        <SettingsCard {...card}>
          <GroupSwitchRows group={group} />
        </SettingsCard>
        <SettingsCard {...card}>
          <GroupAppearanceRows {...row} />
        </SettingsCard>
        <SettingsCard {...card}>
          <GroupRow {...row} icon="clear" title="清空聊天记录" onPress={clearAction.ask} />
          <GroupRow {...row} icon="report" title="举报" onPress={() => setIsReporting(true)} />
          <GroupRow
            {...row}
            icon="dismiss-group"
            title="解散群聊"
            isDestructive
            onPress={dismissAction.ask}
          />
        </SettingsCard>
        <BottomSafeAreaView />
      </ScrollView>

      <ReportModal visible={isReporting} onSuccess={report} onClose={() => setIsReporting(false)} />
      <DismissGroupConfirmModal {...dismissAction.dialog} />
      <DismissGroupConfirmModal
        {...clearAction.dialog}
        title={t('确定要清空聊天记录？')}
        message={t('清空后，群内聊天记录将消失，\n且无法恢复。')}
      />
    </>
  );
}
