import { useTranslation } from 'react-i18next';
import { Pressable } from 'react-native';
import type { ChatGroup } from '@/model';
import { SettingRow } from '@/ui/kit';
import { changeGroup } from '../records/changeGroup';
import { RowIcon } from './GroupRow';
import { getGroupSwitches } from './groupSwitches';

/** What the group remembers, and where it stands in the list of chats. */
export function GroupSwitchRows({ group }: { group: ChatGroup }) {
  const { t } = useTranslation();
  const { chat_memory_sync: remembers, pinned_chat: isPinned } = getGroupSwitches(group);
  const setRemembers = (memorySyncEnabled: boolean) =>
    changeGroup(group.id, { memorySyncEnabled, updatedAt: Date.now() });
  const setPinned = (pinned: boolean) => {
    const now = Date.now();
    changeGroup(group.id, { pinned, pinnedAt: pinned ? now : undefined, updatedAt: now });
  };
  return (
    <>
      {/* A press beside the switch flips it too. */}
      <Pressable accessible={false} tabIndex={-1} onPress={() => setRemembers(!remembers)}>
        <SettingRow
          title={t('记忆同步')}
          note={t('开启后，群聊中的重要内容会被记忆')}
          icon={<RowIcon name="memory" />}
          isOn={remembers}
          onToggle={setRemembers}
        />
      </Pressable>
      <SettingRow
        title={t('置顶聊天')}
        icon={<RowIcon name="pin" />}
        isOn={isPinned}
        onToggle={setPinned}
      />
    </>
  );
}
