import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { buildGroupTrackInfo, sensorTrack } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import type { ChatGroup } from '@/model';
import { BottomSafeAreaView, Navbar } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { ReportModal } from '../../report/ReportModal';
import type { ReportReasonId } from '../../report/ReportReasonSheet';
import { SettingsCard } from '../../settings/rows/SettingsCard';
import { SettingsBackgroundImage } from '../../settings/SettingsBackgroundImage';
import { reportGroup } from '../records/groupApi';
import { useRefreshGroupMembers } from '../records/useRefreshGroupMembers';
import { GroupScreen } from '../screen/GroupScreen';
import { useTrackGroupPageView } from '../screen/useTrackGroupPageView';
import { GroupNameAndAvatarRow } from './GroupNameAndAvatarRow';
import { GroupAppearanceRows } from './GroupAppearanceRows';
import { GroupMemberGrid } from './GroupMemberGrid';
import { GroupSettingRow } from './GroupSettingRow';
import { useTrackGroupSettingChanges } from './groupSwitches';
import { useClearHistoryOrDeleteGroup } from './useClearHistoryOrDeleteGroup';
import { GroupSettingSwitches } from './GroupSettingSwitches';

export function GroupSettingPage() {
  const { id = '' } = useRouteParams<{ id: string }>();
  const { chatBackground } = useTheme().colors;
  return (
    <View className="flex-1" style={{ backgroundColor: rgbToHex(chatBackground) }}>
      <GroupScreen id={id}>{(group) => <GroupSettings group={group} />}</GroupScreen>
    </View>
  );
}

function GroupSettings({ group }: { group: ChatGroup }) {
  const { t } = useTranslation();
  const { id, cid, background } = group;
  const groupInfo = buildGroupTrackInfo(group);
  const [isReporting, setIsReporting] = useState(false);
  useTrackGroupPageView(id, '/chat/group/setting');
  useTrackGroupSettingChanges(id);
  const areMembersKnown = useRefreshGroupMembers(id, cid);

  const track = (content: string, type?: string) =>
    sensorTrack.click('edit_group_click', {
      content_info: { content, type },
      group_info: groupInfo,
    });
  const invite = () => {
    track('invite_members');
    router.push({ pathname: '/chat/group/select-members', params: { groupId: id } });
  };
  const { clearHistory, deleteGroup, dialogs } = useClearHistoryOrDeleteGroup(id, track);
  const report = async (reason: ReportReasonId) => {
    // The backend cannot receive reports about groups yet, so `reportGroup` sends nothing. For now,
    // this analytics event is the only report.
    track('report', reason);
    if (cid) await reportGroup(cid, reason);
  };

  const hasBackgroundImage = Boolean(background);
  return (
    <>
      {background ? <SettingsBackgroundImage background={background} /> : null}
      <Navbar transparent title={t('群聊设置')} />
      <ScrollView contentContainerClassName="gap-5 px-4 pb-8 pt-2">
        <GroupMemberGrid
          members={group.members}
          areMembersLoaded={areMembersKnown || group.members.length > 0}
          onInvite={invite}
        />
        <SettingsCard hasBackgroundImage={hasBackgroundImage}>
          <GroupNameAndAvatarRow group={group} groupInfo={groupInfo} />
        </SettingsCard>
        <SettingsCard hasBackgroundImage={hasBackgroundImage}>
          <GroupSettingSwitches group={group} />
        </SettingsCard>
        <SettingsCard hasBackgroundImage={hasBackgroundImage}>
          <GroupAppearanceRows group={group} groupInfo={groupInfo} />
        </SettingsCard>
        <SettingsCard hasBackgroundImage={hasBackgroundImage}>
          <GroupSettingRow
            groupInfo={groupInfo}
            icon="clear"
            titleKey="清空聊天记录"
            onPress={clearHistory}
          />
          <GroupSettingRow
            groupInfo={groupInfo}
            icon="report"
            titleKey="举报"
            onPress={() => setIsReporting(true)}
          />
          <GroupSettingRow
            groupInfo={groupInfo}
            icon="dismiss-group"
            titleKey="解散群聊"
            isDestructive
            onPress={deleteGroup}
          />
        </SettingsCard>
        <BottomSafeAreaView />
      </ScrollView>

      <ReportModal visible={isReporting} onSuccess={report} onClose={() => setIsReporting(false)} />
      {dialogs}
    </>
  );
}
