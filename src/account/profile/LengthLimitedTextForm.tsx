import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { cn } from '@/core/app';
import { DANGER_TEXT_CLASS, GradientButton, ThemedInput } from '@/ui/kit';

interface LengthLimitedTextFormProps {
  label: string;
  placeholder?: string;
  text: string;
  /** In UTF-16 code units. */
  maxLength: number;
  /** Whether to shorten an input that is too long. By default, the whole input is rejected. */
  truncatesText?: boolean;
  isSaving: boolean;
  onChange: (text: string) => void;
  onConfirm: () => void;
}

/** A text field with a character counter and a button to save. */
export function LengthLimitedTextForm({
  label,
  placeholder,
  text,
  maxLength,
  truncatesText,
  isSaving,
  onChange,
  onConfirm,
}: LengthLimitedTextFormProps) {
  const { t } = useTranslation();
  const isFull = text.length >= maxLength;
  return (
    <>
      <ThemedInput
        autoFocus
        selectTextOnFocus
        accessibilityLabel={label}
        placeholder={placeholder}
        value={text}
        maxLength={maxLength}
        refusesTooLongEdits={!truncatesText}
        onChangeText={onChange}
        onSubmitEditing={onConfirm}
        blurOnSubmit={false}
        returnKeyType="done"
        className="w-full rounded-2xl bg-surface-muted px-4"
      />
      <Text
        className={cn('mt-1 self-end text-[12px]', isFull ? DANGER_TEXT_CLASS : 'text-text/70')}
      >
        {`${text.length}/${maxLength}`}
      </Text>
      <GradientButton
        text={t('确认')}
        isBusy={isSaving}
        className="mt-4 w-full"
        onPress={onConfirm}
      />
    </>
  );
}
