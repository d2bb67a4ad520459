import { useTranslation } from 'react-i18next';
import { Pressable } from 'react-native';
import type { ChatGroup } from '@/model';
import { SettingRow } from '@/ui/kit';
import { updateGroup } from '../records/updateGroup';
import { SettingRowIcon } from './GroupSettingRow';
import { getGroupSwitchStates } from './groupSwitches';

/** Switches for the group's memories and for pinning its chat. */
export function GroupSettingSwitches({ group }: { group: ChatGroup }) {
  const { t } = useTranslation();
  const { chat_memory_sync: isMemorySyncOn, pinned_chat: isPinned } = getGroupSwitchStates(group);
  const setMemorySync = (memorySyncEnabled: boolean) =>
    updateGroup(group.id, { memorySyncEnabled, updatedAt: Date.now() });
  const setPinned = (pinned: boolean) => {
    const now = Date.now();
    updateGroup(group.id, { pinned, pinnedAt: pinned ? now : undefined, updatedAt: now });
  };
  return (
    <>
      {/* A press anywhere on the row also toggles the switch. */}
      <Pressable accessible={false} tabIndex={-1} onPress={() => setMemorySync(!isMemorySyncOn)}>
        <SettingRow
          title={t('记忆同步')}
          note={t('开启后，群聊中的重要内容会被记忆')}
          icon={<SettingRowIcon name="memory" />}
          isOn={isMemorySyncOn}
          onToggle={setMemorySync}
        />
      </Pressable>
      <SettingRow
        title={t('置顶聊天')}
        icon={<SettingRowIcon name="pin" />}
        isOn={isPinned}
        onToggle={setPinned}
      />
    </>
  );
}
