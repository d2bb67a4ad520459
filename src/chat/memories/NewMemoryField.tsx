import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { View, type TextInput } from 'react-native';
import { imeCompositionHandler } from '@/platform/text-composition';
import { MEMORY_MAX_LENGTH } from '@/roles/memories';
import { Button, LimitedTextInput } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';

interface NewMemoryFieldProps {
  disabled: boolean;
  draft: string;
  onWrite: (draft: string) => void;
  /** Must add `draft` to the list, and clear `draft`. */
  onAdd: () => void;
}

/** The text field for a new memory, with a button that adds the text to the list. */
export function NewMemoryField({ disabled, draft, onWrite, onAdd }: NewMemoryFieldProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const label = t('输入新记忆，点击添加');
  const input = useRef<TextInput>(null);
  return (
    <View className="mx-4 mt-4 rounded-2xl border border-transparent bg-surface-muted web:focus-within:border-primary">
      <LimitedTextInput
        ref={input}
        multiline
        value={draft}
        maxLength={MEMORY_MAX_LENGTH}
        onChangeText={onWrite}
        editable={!disabled}
        accessibilityLabel={label}
        placeholder={label}
        placeholderTextColor={rgbToRgba(colors.text, 0.6)}
        className="mb-11 max-h-[96px] min-h-[56px] px-3.5 pt-3 text-[15px] leading-[22px] text-text outline-none web:[field-sizing:content]"
        style={{ textAlignVertical: 'top' }}
      />
      <Button
        variant="secondary"
        text={t('添加')}
        disabled={disabled || !draft.trim()}
        className="absolute bottom-2.5 right-2.5 self-end rounded-full px-4"
        onPress={() => {
          // Remove the text from the field directly, because phones ignore a new `value` while the
          // user is typing.
          imeCompositionHandler.removePrefix(input.current, draft);
          onAdd();
        }}
      />
    </View>
  );
}
