import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { initialStatus, useProfile } from '@/core/profile';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import { SheetInModal } from '@/ui/kit';
import type { ProfileEditorProps } from './editorProps';
import { LengthLimitedTextForm } from './LengthLimitedTextForm';
import { useProfileEditor } from './useProfileEditor';

const MAX_STATUS_LENGTH = 50;

/**
 * A separate component, so that it is mounted again each time the modal opens. The form then starts
 * with the current status.
 */
function StatusTextForm({ onSaved }: { onSaved: () => void }) {
  const { t } = useTranslation();
  const { status } = useProfile().profile;
  const [typed, setTyped] = useState<string>();
  const text = typed ?? initialStatus(status, t);
  const { isSaving, save } = useProfileEditor({
    field: 'status',
    toastHost: { providerKey: MODAL_TOAST_PROVIDER_KEY },
    moderation: {
      rejectionText: t('状态包含敏感词，请修改后重试'),
      toastId: 'status-content-sensitive',
    },
    onSaved,
  });

  return (
    <LengthLimitedTextForm
      label={t('状态')}
      placeholder={t('输入你的状态...')}
      text={text}
      maxLength={MAX_STATUS_LENGTH}
      truncatesText
      isSaving={isSaving}
      onChange={setTyped}
      onConfirm={() => void save(text)}
    />
  );
}

export function StatusModal({ show, onClose }: ProfileEditorProps) {
  const { t } = useTranslation();
  return (
    <SheetInModal show={show} title={t('状态')} onClose={onClose}>
      <StatusTextForm onSaved={onClose} />
    </SheetInModal>
  );
}
