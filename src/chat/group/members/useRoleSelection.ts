import { useRef, useState } from 'react';
import type { RoleSummary } from '@/model';
import { toast } from '@/platform/toast';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { EVERYONE_ID, toggleFriend } from './toggleFriend';

/** Either everyone, or individual roles in the order in which the user has selected them. */
export type RoleSelection = { kind: 'everyone' } | { kind: 'roles'; roles: RoleSummary[] };

/**
 * Holds the selection while the user changes it. `toggle` selects or deselects a role or
 * `EVERYONE_OPTION`. If the user selects more than `maxSelected` roles, shows `overLimitToast`.
 */
export function useRoleSelection(maxSelected: number, overLimitToast: string) {
  /** The selected roles, or only `EVERYONE_OPTION`. */
  const [entries, setEntries] = useState<RoleSummary[]>([]);
  // A ref changes immediately, but `entries` only with the next render. Use the ref so that a quick
  // second press does not start from an old selection.
  const newestEntries = useRef(entries);

  const { toggle } = useStableCallbacks({
    toggle: (pressed: RoleSummary) => {
      const next = toggleFriend(newestEntries.current, pressed, maxSelected);
      if (!next) {
        toast.error(overLimitToast, { id: 'friend-limit' });
        return;
      }
      newestEntries.current = next;
      setEntries(next);
    },
  });

  const selection: RoleSelection =
    entries[0]?.id === EVERYONE_ID ? { kind: 'everyone' } : { kind: 'roles', roles: entries };
  return { selection, toggle };
}
