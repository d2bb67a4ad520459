import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Button, GradientButton, ModalCenter, ThemedText } from '@/ui/kit';
import { VoiceNameInput } from '../VoiceNameInput';
import { truncateVoiceName } from '../voiceName';

interface RenameFormProps {
  initialTitle: string;
  onClose: () => void;
  onSubmit: (title: string) => void;
  /** Whether the new name is being saved. */
  isPending: boolean;
}

const BUTTON_CLASS = 'min-h-12 flex-1 px-3 py-3';
const BUTTON_TEXT_CLASS = 'text-[16px] leading-6';

function RenameForm({ initialTitle, onClose, onSubmit, isPending }: RenameFormProps) {
  const { t } = useTranslation();
  const [name, setName] = useState(initialTitle);
  const title = truncateVoiceName(name).trim();
  const canSave = !!title && title !== initialTitle.trim() && !isPending;
  return (
    <>
      <ThemedText type="subtitle" role="heading" className="mb-4 text-center">
        {t('音色重命名')}
      </ThemedText>
      <VoiceNameInput
        autoFocus
        value={name}
        placeholder={t('请输入音色名称')}
        onChangeText={setName}
        onSubmitEditing={() => {
          if (canSave) onSubmit(title);
        }}
      />
      <View className="mt-4 w-full flex-row gap-3">
        <Button
          variant="cancel"
          disabled={isPending}
          className={`${BUTTON_CLASS} bg-cancel/20`}
          textClassName={BUTTON_TEXT_CLASS}
          text={t('取消')}
          onPress={onClose}
        />
        <GradientButton
          disabled={!canSave}
          className={BUTTON_CLASS}
          textClassName={BUTTON_TEXT_CLASS}
          text={t('保存')}
          onPress={() => onSubmit(title)}
        />
      </View>
    </>
  );
}

/** Asks the user for a new name for a cloned voice. */
export function VoiceRenameModal({ visible, ...form }: RenameFormProps & { visible: boolean }) {
  const { t } = useTranslation();
  const close = () => {
    // Stay open until the request has ended, because the modal shows errors.
    if (!form.isPending) form.onClose();
  };
  return (
    <ModalCenter visible={visible} aria-label={t('音色重命名')} onClose={close}>
      {/* Mount a new form each time, so that it begins with the current name. */}
      {visible ? <RenameForm {...form} /> : null}
    </ModalCenter>
  );
}
