import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useProfile } from '@/core/profile';
import { BottomSheetWrapper, GradientButton } from '@/ui/kit';
import type { ProfileEditorProps } from './editorProps';
import { GenderChoice } from './GenderChoice';
import { useProfileEditor } from './useProfileEditor';

export function GenderModal({ show, onClose }: ProfileEditorProps) {
  const { t } = useTranslation();
  const { gender } = useProfile().profile;
  const [chosen, setChosen] = useState<'male' | 'female'>();
  const value = chosen ?? gender;
  const { isSaving, save } = useProfileEditor({ field: 'gender', onSaved: onClose });

  return (
    <BottomSheetWrapper show={show} title={t('性别')} onClose={onClose}>
      <GenderChoice value={value} onChoose={setChosen} />
      <GradientButton
        text={t('确认')}
        disabled={!value}
        isBusy={isSaving}
        className="mt-8 w-full"
        onPress={() => value && void save(value)}
      />
    </BottomSheetWrapper>
  );
}
