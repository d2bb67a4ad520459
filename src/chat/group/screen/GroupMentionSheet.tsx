import { useEffect, useEffectEvent, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { buildGroupTrackInfo, sensorTrack } from '@/core/analytics';
import { tempGroupMentionMembersAtom } from '@/core/state';
import type { ChatGroup, RoleSummary } from '@/model';
import { TopicModalCloseIcon } from '@/ui/icons';
import { BottomSheetWrapper, Button } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { FriendSelectorPage } from '../members/FriendSelectorPage';
import { queueMentionForComposer } from './pendingMention';

const PAGE_NAME = 'CHAT_GROUP_MENTION_LIST';

interface GroupMentionSheetProps {
  visible: boolean;
  group: ChatGroup;
  onClose: () => void;
}

/**
 * A sheet in which the user chooses members. A mention of these members is then inserted into the
 * composer.
 */
export function GroupMentionSheet({ visible, group, onClose }: GroupMentionSheetProps) {
  const { t } = useTranslation();
  return (
    <BottomSheetWrapper
      show={visible}
      aria-label={t('选择提醒的人')}
      className="px-0 pt-0"
      // Dragging must scroll the list, not close the sheet.
      enableContentPanningGesture={false}
      onClose={onClose}
    >
      <MentionList group={group} onClose={onClose} />
    </BottomSheetWrapper>
  );
}

/**
 * The content of the sheet. Mounted only while the sheet is open, so `FriendSelectorPage`, which
 * holds the selection, begins with an empty one each time.
 */
function MentionList({ group, onClose }: Omit<GroupMentionSheetProps, 'visible'>) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const groupInfo = buildGroupTrackInfo(group);
  const candidates = useMemo(
    () => group.members.map(({ roleId, name, avatar }) => ({ id: roleId, name, avatar })),
    [group.members],
  );

  const trackPageView = useEffectEvent(() =>
    sensorTrack.pageView({
      group_info: groupInfo,
      event_info: { current_page_name: PAGE_NAME },
    }),
  );
  useEffect(() => trackPageView(), []);

  const mention = (selectedRoles: RoleSummary[]) => {
    onClose();
    queueMentionForComposer(selectedRoles);
  };

  return (
    <>
      <View className="min-h-16 w-full flex-row items-center justify-center">
        <Button
          accessibilityLabel={t('关闭')}
          className="absolute left-2.5 h-11 w-11 rounded-full"
          onPress={onClose}
        >
          <TopicModalCloseIcon width={24} height={24} color={rgbToHex(colors.textMuted)} />
        </Button>
        <Text role="heading" className="text-[17px] font-bold leading-[22px] text-text">
          {t('选择提醒的人')}
        </Text>
      </View>
      <FriendSelectorPage
        embedded
        showEveryone
        candidateContacts={candidates}
        selectionAtom={tempGroupMentionMembersAtom}
        maxFriends={group.members.length}
        testIdPrefix="mention-group-members"
        sectionHeaderHeight={36}
        friendItemHeight={64}
        trackPageName={PAGE_NAME}
        groupInfo={groupInfo}
        onConfirm={mention}
      />
    </>
  );
}
