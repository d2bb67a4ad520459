import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useProfile } from '@/core/profile';
import { BottomSheetWrapper } from '@/ui/kit';
import type { ProfileEditorProps } from './editorProps';
import { LengthLimitedTextForm } from './LengthLimitedTextForm';
import { useProfileEditor } from './useProfileEditor';

export const UserNameMaxLength = 15;

/** Edits the nickname. Keeps unsaved input until the user leaves the screen. */
export function NameModal({ show, onClose }: ProfileEditorProps) {
  const { t } = useTranslation();
  const { name } = useProfile().profile;
  const [typed, setTyped] = useState<string>();
  const text = typed ?? name;
  const { isSaving, save } = useProfileEditor({
    field: 'name',
    moderation: { rejectionText: t('换一个昵称吧') },
    onSaved: onClose,
  });

  return (
    <BottomSheetWrapper show={show} title={t('昵称')} onClose={onClose}>
      <LengthLimitedTextForm
        label={t('昵称')}
        text={text}
        maxLength={UserNameMaxLength}
        isSaving={isSaving}
        onChange={setTyped}
        onConfirm={() => void save(text)}
      />
    </BottomSheetWrapper>
  );
}
