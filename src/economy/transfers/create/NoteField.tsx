import type { RefObject } from 'react';
import { useTranslation } from 'react-i18next';
import { View, type BlurEvent, type TextInput } from 'react-native';
import { cn } from '@/core/app';
import { DANGER_TEXT_CLASS, ThemedInput, ThemedText } from '@/ui/kit';

const MAX_NOTE_LENGTH = 60;

interface NoteFieldProps {
  ref: RefObject<TextInput | null>;
  value: string;
  onChangeText: (text: string) => void;
  onFocus: () => void;
  onBlur: (event: BlurEvent) => void;
}

export function NoteField({ value, onChangeText, ...field }: NoteFieldProps) {
  const { t } = useTranslation();
  return (
    <View className="gap-2.5 rounded-3xl bg-surface px-5 py-[18px]">
      <ThemedText type="moment" className="font-bold">
        {t('转账说明')}
        <ThemedText type="moment" className="font-medium text-form-optional">
          {t('（选填）')}
        </ThemedText>
      </ThemedText>
      <View className="h-[92px] rounded-2xl bg-background dark:bg-surface-muted">
        <ThemedInput
          {...field}
          multiline
          accessibilityLabel={t('转账说明')}
          placeholder={t('请输入转账说明')}
          value={value}
          maxLength={MAX_NOTE_LENGTH}
          refusesTooLongEdits
          onChangeText={onChangeText}
          className="min-h-0 grow px-3.5 pb-6 pt-3 text-[15px] leading-[22px]"
          style={{ textAlignVertical: 'top' }}
        />
        <ThemedText
          type="sm"
          className={cn(
            'absolute bottom-2 right-3.5',
            value.length === MAX_NOTE_LENGTH ? DANGER_TEXT_CLASS : 'text-text/70',
          )}
        >
          {`${value.length}/${MAX_NOTE_LENGTH}`}
        </ThemedText>
      </View>
    </View>
  );
}
