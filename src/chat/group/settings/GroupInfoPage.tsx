import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { buildGroupTrackInfo, sensorTrack } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import type { ChatGroup } from '@/model';
import { Arrow } from '@/ui/icons';
import { Button, Navbar, PageTopGradient, ThemedText } from '@/ui/kit';
import { GroupAvatar } from '../avatar/GroupAvatar';
import { GroupScreen } from '../screen/GroupScreen';
import { useTrackGroupPageView } from '../screen/useTrackGroupPageView';
import { GroupNameModal } from './GroupNameModal';
import { useChangeGroupAvatar } from './useChangeGroupAvatar';

/** Lets the user change a group's name and avatar. */
export function GroupInfoPage() {
  const { id = '' } = useRouteParams<{ id: string }>();
  return (
    <View className="flex-1 bg-surface">
      <GroupScreen id={id}>{(group) => <GroupInfoContent group={group} />}</GroupScreen>
    </View>
  );
}

function GroupInfoContent({ group }: { group: ChatGroup }) {
  const { t } = useTranslation();
  const [isRenaming, setIsRenaming] = useState(false);
  const changeAvatar = useChangeGroupAvatar(group.id);
  useTrackGroupPageView(group.id, '/chat/group/group-info', 'CHAT_GROUP_SETTINGS');

  const withTracking = (content: string, act: () => void) => () => {
    sensorTrack.click('edit_group_click', {
      content_info: { content },
      group_info: buildGroupTrackInfo(group),
      event_info: { source_page: '' },
    });
    act();
  };
  return (
    <>
      <PageTopGradient />
      <Navbar transparent title={t('群名称与头像')} />
      <View className="items-center pt-6">
        <View className="h-[102px] w-[102px] items-center justify-center rounded-full bg-surface">
          <GroupAvatar group={group} size={96} />
        </View>
        <Button
          text={t('更换群头像')}
          className="mt-2 min-h-11 px-4"
          textClassName="text-[15px] font-medium text-[#F25483] dark:text-primary"
          onPress={withTracking('group_avatar', () => void changeAvatar())}
        />
      </View>
      <ThemedText type="md" className="mb-2.5 mt-4 px-5 text-text/70">
        {t('群名称')}
      </ThemedText>
      <Button
        accessibilityLabel={`${t('群名称')}, ${group.name}`}
        className="mx-4 min-h-14 flex-row justify-between gap-3 rounded-[20px] bg-surface-muted px-4"
        onPress={withTracking('group_name_settings', () => setIsRenaming(true))}
      >
        <ThemedText numberOfLines={1} className="shrink">
          {group.name}
        </ThemedText>
        <View className="shrink-0">
          <Arrow />
        </View>
      </Button>
      <GroupNameModal
        show={isRenaming}
        group={group}
        onClose={() => setIsRenaming(false)}
        // The modal closes before the name is saved. If saving fails, the user can correct the
        // name.
        onReopen={() => setIsRenaming(true)}
      />
    </>
  );
}
