import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { cn } from '@/core/app';
import { DANGER_TEXT, GradientButton, ThemedInput } from '@/ui/kit';

interface LimitedTextFormProps {
  label: string;
  placeholder?: string;
  text: string;
  /** In UTF-16 code units. An edit that would go beyond it is refused as a whole. */
  maxLength: number;
  /** Cuts such an edit instead. */
  cutsText?: boolean;
  isSaving: boolean;
  onChange: (text: string) => void;
  onConfirm: () => void;
}

/** A short text with its counter, and the button that saves it. */
export function LimitedTextForm({
  label,
  placeholder,
  text,
  maxLength,
  cutsText,
  isSaving,
  onChange,
  onConfirm,
}: LimitedTextFormProps) {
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
        refusesLonger={!cutsText}
        onChangeText={onChange}
        onSubmitEditing={onConfirm}
        blurOnSubmit={false}
        returnKeyType="done"
        className="w-full rounded-2xl bg-surface-muted px-4"
      />
      <Text className={cn('mt-1 self-end text-[12px]', isFull ? DANGER_TEXT : 'text-text/70')}>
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
