import { lazy, Suspense } from 'react';
import type { RoleSummary } from '@/model';
import { importCodeChunkWithRetry } from '@/platform/lazy-import';
import { LoadingState } from '@/ui/kit';
import { RolePickerRow } from './RolePickerRow';
import { RolePickerFooter } from './RolePickerFooter';
import { EVERYONE_OPTION } from './toggleFriend';
import { useRoleSelection } from './useRoleSelection';

/**
 * Loaded only when the list is shown, because it contains a large dictionary to sort Chinese names.
 */
const RolePickerList = lazy(async () => {
  const { RolePickerList: FriendList } = await importCodeChunkWithRetry(
    () => import('./RolePickerList'),
  );
  return { default: FriendList };
});

export interface ConfirmedSelection {
  /** The selected entries. "Everyone" is a single entry, which stands for all roles. */
  selection: RoleSummary[];
  isEveryoneSelected: boolean;
  /** The selected roles. If the user has selected "everyone", these are all roles. */
  selectedRoles: readonly RoleSummary[];
}

interface RolePickerProps {
  /** The roles that the user can select. */
  friends: readonly RoleSummary[];
  /** Whether to offer an entry that selects everyone. */
  showEveryone: boolean;
  maxFriends: number;
  /** The toast that is shown when the user selects more than `maxFriends` roles. */
  overLimitToast: string;
  /** Heights are in points. */
  rowHeight: number;
  headerHeight: number;
  testIdPrefix: string;
  /** Whether the selector is part of a bottom sheet. */
  embedded: boolean;
  /** The page's colour as three numbers, such as "255 156 190". */
  background: string;
  onConfirm: (confirmed: ConfirmedSelection) => void;
}

export function RolePicker({
  friends,
  showEveryone,
  maxFriends,
  overLimitToast,
  rowHeight,
  headerHeight,
  testIdPrefix,
  embedded,
  background,
  onConfirm,
}: RolePickerProps) {
  const { selection, isEveryoneSelected, toggle } = useRoleSelection(maxFriends, overLimitToast);
  const selectedRoles = isEveryoneSelected ? friends : selection;
  // Check `selection`, which also contains the option "everyone". `selectedRoles` is empty until
  // the members are loaded.
  const canConfirm = selection.length > 0;
  const rowTestID = `${testIdPrefix}-friend-option`;
  return (
    <>
      {showEveryone ? (
        <RolePickerRow
          friend={EVERYONE_OPTION}
          isSelected={isEveryoneSelected}
          height={rowHeight}
          testID={rowTestID}
          isFirst
          isLast
          isMuted={embedded}
          onToggle={toggle}
        />
      ) : null}
      <Suspense fallback={<LoadingState />}>
        <RolePickerList
          friends={friends}
          selection={selection}
          rowHeight={rowHeight}
          headerHeight={headerHeight}
          rowTestID={rowTestID}
          embedded={embedded}
          background={background}
          onToggle={toggle}
        />
      </Suspense>
      <RolePickerFooter
        selectedRoles={selectedRoles}
        current={selectedRoles.length}
        max={maxFriends}
        disabled={!canConfirm}
        embedded={embedded}
        buttonTestID={`${testIdPrefix}-confirm-button`}
        onConfirm={() => {
          if (canConfirm) onConfirm({ selection, isEveryoneSelected, selectedRoles });
        }}
      />
    </>
  );
}
