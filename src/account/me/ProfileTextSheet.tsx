import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { checkText } from '@/core/moderation';
import { useProfile } from '@/core/profile';
import { MODAL_TOAST, toast } from '@/platform/toast';
import { GradientButton, ThemedInput } from '@/ui/kit';
import { TabSheet } from './TabSheet';

interface ProfileTextSheetProps {
  field: 'name' | 'status';
  title: string;
  placeholder?: string;
  initialText: string;
  /** In UTF-16 code units. */
  maxLength: number;
  /** What to say when moderation refuses the text. */
  refusal: string;
  onClose: () => void;
}

const TRACKED_AS = { name: 'nickname', status: 'status' };

/** Edits one text of the user's profile. */
export function ProfileTextSheet({
  field,
  title,
  placeholder,
  initialText,
  maxLength,
  refusal,
  onClose,
}: ProfileTextSheetProps) {
  const { t } = useTranslation();
  const { update } = useProfile();
  const [text, setText] = useState(initialText);
  const [isSaving, setIsSaving] = useState(false);

  const fail = (message: string) =>
    toast.error(message, { id: `${field}-refused`, providerKey: MODAL_TOAST });

  const save = async () => {
    if (isSaving) return;
    setIsSaving(true);
    try {
      if (!(await checkText(text, 'NICKNAME_INPUT')).isApproved) return fail(refusal);
      await update({ [field]: text });
      sensorTrack.click('submit_profile_click', {
        content_info: { content: text, title: TRACKED_AS[field] },
      });
      onClose();
    } catch {
      fail(t('更新失败，请重试'));
    } finally {
      setIsSaving(false);
    }
  };

  return (
    <TabSheet show title={title} onClose={onClose}>
      <ThemedInput
        autoFocus
        accessibilityLabel={title}
        placeholder={placeholder}
        value={text}
        onChangeText={(next) => {
          if (next.length <= maxLength) setText(next);
        }}
        onSubmitEditing={() => void save()}
        blurOnSubmit={false}
        returnKeyType="done"
        className="w-full rounded-2xl bg-surface-muted px-4"
      />
      <Text className="mt-1 self-end text-[12px] text-text-muted">
        {`${text.length}/${maxLength}`}
      </Text>
      <GradientButton
        text={t('确认')}
        disabled={isSaving}
        className="mt-4 w-full"
        onPress={() => void save()}
      />
    </TabSheet>
  );
}
