import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { buildGroupTrackInfo, sensorTrack } from '@/core/analytics';
import { getGroupById } from '@/core/state';
import type { ChatGroup } from '@/model';

/** The names of a group's switches in analytics. */
const SWITCH_NAMES = ['chat_memory_sync', 'pinned_chat'] as const;

/** Whether each switch of a group is on. */
type GroupSwitchStates = Record<(typeof SWITCH_NAMES)[number], boolean>;

export const getGroupSwitchStates = ({
  memorySyncEnabled,
  pinned,
  pinnedAt,
}: ChatGroup): GroupSwitchStates => ({
  chat_memory_sync: Boolean(memorySyncEnabled),
  pinned_chat: Boolean(pinned || pinnedAt),
});

/**
 * When the user leaves the screen, sends an analytics event about the switches that have changed.
 */
export function useTrackGroupSettingChanges(groupId: string): void {
  useFocusEffect(
    useCallback(() => {
      const group = getGroupById(groupId);
      const before = group && getGroupSwitchStates(group);
      return () => {
        const currentGroup = getGroupById(groupId);
        if (!before || !currentGroup) return;
        const now = getGroupSwitchStates(currentGroup);
        for (const name of SWITCH_NAMES) {
          if (now[name] === before[name]) continue;
          sensorTrack.click(now[name] ? 'turn_on_click' : 'turn_off_click', {
            content_info: { content: name },
            group_info: buildGroupTrackInfo(currentGroup),
            // In analytics, only `turn_off_click` has this field.
            app_add_info: now[name] ? undefined : { type: 'GROUP' },
          });
        }
      };
    }, [groupId]),
  );
}
