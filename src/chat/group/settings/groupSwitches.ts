import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { buildGroupTrackInfo, sensorTrack } from '@/core/analytics';
import { getGroupById } from '@/core/state';
import type { ChatGroup } from '@/model';

interface GroupSwitches {
  chat_memory_sync: boolean;
  pinned_chat: boolean;
}

/** How a group's switches stand, by their names in analytics. */
export const getGroupSwitches = ({
  memorySyncEnabled,
  pinned,
  pinnedAt,
}: ChatGroup): GroupSwitches => ({
  chat_memory_sync: Boolean(memorySyncEnabled),
  pinned_chat: Boolean(pinned || pinnedAt),
});

/** Tells analytics which switches stand otherwise when the user leaves than when they came. */
export function useSwitchTracking(groupId: string): void {
  useFocusEffect(
    useCallback(() => {
      const group = getGroupById(groupId);
      const before = group && getGroupSwitches(group);
      return () => {
        const left = getGroupById(groupId);
        if (!before || !left) return;
        const now = getGroupSwitches(left);
        for (const name of ['chat_memory_sync', 'pinned_chat'] as const) {
          if (now[name] === before[name]) continue;
          sensorTrack.click(now[name] ? 'turn_on_click' : 'turn_off_click', {
            content_info: { content: name },
            group_info: buildGroupTrackInfo(left),
            ...(!now[name] && { app_add_info: { type: 'GROUP' } }),
          });
        }
      };
    }, [groupId]),
  );
}
