import { parseISO } from 'date-fns/parseISO';
import { useCallback, useState } from 'react';
import { formatTime } from '@/core/i18n/formatTime';
import { toBirthdayDateInput } from '@/roles/contacts';
import { DEFAULT_EMPTY_BIRTHDAY } from '../birthday';
import { isBlank, type RoleEditorSettings } from '../rules';
import type { SettingsUpdate } from './useRoleForm';

const toDate = (birthday?: string) =>
  parseISO(toBirthdayDateInput(birthday, DEFAULT_EMPTY_BIRTHDAY));

/** The role's birthday and the sheet in which it is chosen. */
export function useBirthday(
  { birthday }: RoleEditorSettings,
  setSettingsFromUser: (update: SettingsUpdate) => void,
) {
  const [show, setShow] = useState(false);
  const [value, setValue] = useState(() => toDate());
  return {
    onPressBirthday: useCallback(() => {
      setValue(toDate(birthday));
      setShow(true);
    }, [birthday]),
    sheet: {
      show,
      value,
      hasCommittedValue: !isBlank(birthday),
      onClose: () => setShow(false),
      onConfirm: (chosen: Date) => {
        setValue(chosen);
        setSettingsFromUser((now) => ({ ...now, birthday: formatTime(chosen, 'MM-DD') }));
      },
    },
  };
}
