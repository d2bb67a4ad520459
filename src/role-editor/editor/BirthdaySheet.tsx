/*
 * Connects a birthday stored as MM-DD to the picker sheet, which works with `Date` objects. A
 * confirmed date is formatted as MM-DD again, which drops its year.
 */
import { isValid } from 'date-fns/isValid';
import { parseISO } from 'date-fns/parseISO';
import { formatTime } from '@/core/i18n/formatTime';
import { toBirthdayDateInput } from '@/roles/contacts';
import { DEFAULT_EMPTY_BIRTHDAY, MonthDayPickerSheet } from '../birthday';

interface BirthdaySheetProps {
  isOpen: boolean;
  /** The role's birthday as MM-DD. */
  birthday?: string;
  onChange: (birthday: string) => void;
  onClose: () => void;
}

export function BirthdaySheet({ isOpen, birthday, onChange, onClose }: BirthdaySheetProps) {
  // An invalid date if the birthday is missing or not a date.
  const date = parseISO(toBirthdayDateInput(birthday, ''));
  // Without a valid birthday, the sheet suggests 15 June, which the user can confirm without
  // turning a wheel.
  const hasBirthday = isValid(date);
  return (
    <MonthDayPickerSheet
      show={isOpen}
      value={hasBirthday ? date : parseISO(DEFAULT_EMPTY_BIRTHDAY)}
      hasCommittedValue={hasBirthday}
      onClose={onClose}
      onConfirm={(newDate) => onChange(formatTime(newDate, 'MM-DD'))}
    />
  );
}
