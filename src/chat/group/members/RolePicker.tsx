import { lazy, Suspense } from 'react';
import type { RoleSummary } from '@/model';
import { importCodeChunkWithRetry } from '@/platform/lazy-import';
import { LoadingState } from '@/ui/kit';
import { RolePickerFooter } from './RolePickerFooter';
import type { RolePickerAppearance } from './RolePickerList';
import { RolePickerRow } from './RolePickerRow';
import { EVERYONE_OPTION, isEveryoneSelected } from './toggleFriend';
import { useRoleSelection } from './useRoleSelection';

/**
 * Loaded only when the list is shown, because it contains a large dictionary to sort Chinese names.
 */
const RolePickerList = lazy(async () => {
  const chunk = await importCodeChunkWithRetry(() => import('./RolePickerList'));
  return { default: chunk.RolePickerList };
});

interface RolePickerProps {
  /** The roles that the user can select. */
  roles: readonly RoleSummary[];
  /** Whether to offer an entry that selects everyone. */
  showEveryone: boolean;
  maxSelected: number;
  /** The toast that is shown when the user selects more than `maxSelected` roles. */
  overLimitToast: string;
  appearance: RolePickerAppearance;
  testIdPrefix: string;
  /** Called with at least one role, or only with `EVERYONE_OPTION`. */
  onConfirm: (selection: RoleSummary[]) => void;
}

/** A list in which the user selects roles, with a button that confirms the selection. */
export function RolePicker({
  roles,
  showEveryone,
  maxSelected,
  overLimitToast,
  appearance,
  testIdPrefix,
  onConfirm,
}: RolePickerProps) {
  const { selection, toggle } = useRoleSelection(maxSelected, overLimitToast);
  const isEveryone = isEveryoneSelected(selection);
  const rowTestID = `${testIdPrefix}-friend-option`;
  return (
    <>
      {showEveryone ? (
        <RolePickerRow
          role={EVERYONE_OPTION}
          isSelected={isEveryone}
          height={appearance.rowHeight}
          testID={rowTestID}
          isFirst
          isLast
          isMuted={appearance.variant === 'sheet'}
          onToggle={toggle}
        />
      ) : null}
      <Suspense fallback={<LoadingState />}>
        <RolePickerList
          roles={roles}
          checkedRoles={selection}
          appearance={appearance}
          rowTestID={rowTestID}
          onToggle={toggle}
        />
      </Suspense>
      <RolePickerFooter
        selectedRoles={isEveryone ? roles : selection}
        maxSelected={maxSelected}
        disabled={selection.length === 0}
        variant={appearance.variant}
        buttonTestID={`${testIdPrefix}-confirm-button`}
        onConfirm={() => onConfirm(selection)}
      />
    </>
  );
}
