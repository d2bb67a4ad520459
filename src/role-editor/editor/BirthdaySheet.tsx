import { parseISO } from 'date-fns/parseISO';
import { formatTime } from '@/core/i18n/formatTime';
import { toBirthdayDateInput } from '@/roles/contacts';
import { DEFAULT_EMPTY_BIRTHDAY, MonthDayPickerSheet } from '../birthday';
import { isBlankText } from '../rules';

interface BirthdaySheetProps {
  isOpen: boolean;
  /** The role's birthday as MM-DD. */
  birthday?: string;
  onChange: (birthday: string) => void;
  onClose: () => void;
}

export const BirthdaySheet = ({ isOpen, birthday, onChange, onClose }: BirthdaySheetProps) => (
  <MonthDayPickerSheet
    show={isOpen}
    value={parseISO(toBirthdayDateInput(birthday, DEFAULT_EMPTY_BIRTHDAY))}
    hasCommittedValue={!isBlankText(birthday)}
    onClose={onClose}
    onConfirm={(date) => onChange(formatTime(date, 'MM-DD'))}
  />
);
