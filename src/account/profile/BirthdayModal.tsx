import { format } from 'date-fns/format';
import { isValid } from 'date-fns/isValid';
import { parse } from 'date-fns/parse';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useProfile } from '@/core/profile';
import { toast } from '@/platform/toast';
import { BottomSheetWrapper, DateTimePickerRN, GradientButton } from '@/ui/kit';
import type { ProfileEditorProps } from './editorProps';
import { useProfileEditor } from './useProfileEditor';

const DATE_FORMAT = 'yyyy-MM-dd';
const MIN_BIRTHDAY = new Date(1950, 0, 1);
const DEFAULT_BIRTHDAY = new Date(2004, 8, 2);

/**
 * Parses a birthday as midnight in the user's time zone, so that the calendar shows the same day.
 */
function parseBirthday(text?: string): Date {
  const day = parse(text ?? '', DATE_FORMAT, DEFAULT_BIRTHDAY);
  return isValid(day) ? day : DEFAULT_BIRTHDAY;
}

export function BirthdayModal({ show, onClose }: ProfileEditorProps) {
  const { t } = useTranslation();
  const { birthday } = useProfile().profile;
  /**
   * The day that the user has chosen. Kept when the sheet closes, until the user leaves the screen.
   */
  const [chosen, setChosen] = useState<Date>();
  const day = chosen ?? parseBirthday(birthday);
  const { isSaving, save } = useProfileEditor({ field: 'birthday', onSaved: onClose });

  const confirm = () => {
    if (day > new Date()) toast.error(t('生日不能是未来日期'));
    else void save(format(day, DATE_FORMAT));
  };

  return (
    <BottomSheetWrapper show={show} title={t('生日')} onClose={onClose}>
      <DateTimePickerRN
        mode="date"
        display={{ ios: 'spinner', android: 'spinner' }}
        format={DATE_FORMAT}
        accessibilityLabel={t('生日')}
        minimumDate={MIN_BIRTHDAY}
        maximumDate={new Date()}
        value={day}
        onChange={setChosen}
      />
      <GradientButton
        text={t('确认')}
        isBusy={isSaving}
        className="mt-4 w-full"
        onPress={confirm}
      />
    </BottomSheetWrapper>
  );
}
