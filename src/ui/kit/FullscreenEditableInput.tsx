import { useLocalSearchParams, useRouter } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { TextInput, View, type TextInputProps } from 'react-native';
import { cn } from '@/core/app';
import { rgbToHex } from '../theme/colorFormats';
import { useTheme } from '../theme/useTheme';
import { Button } from './Button';
import { hasEditorGuide, type FullscreenEditId } from './fullscreenEdit';
import { ResizeFullScreen } from './glyphs/ResizeFullScreen';

interface FullscreenEditableInputProps extends TextInputProps {
  editId: FullscreenEditId;
  editorPlaceholder?: string;
}

/** A field of many lines with a button that opens its text in the full-screen editor. */
export function FullscreenEditableInput({
  editId,
  editorPlaceholder,
  value,
  placeholder,
  onChangeText,
  className,
  style,
  ...input
}: FullscreenEditableInputProps) {
  const { colors } = useTheme();
  const { t } = useTranslation();
  const router = useRouter();
  // The editor hands its text back as parameters of the screen that opened it.
  const returned = useLocalSearchParams<{ inputId?: string; value?: string }>();
  const returnedText = returned.inputId === editId ? returned.value : undefined;

  const takeOver = useEffectEvent((text: string) => {
    onChangeText?.(text);
    router.setParams({ value: undefined });
  });
  useEffect(() => {
    if (returnedText !== undefined) takeOver(returnedText);
  }, [returnedText]);

  const openEditor = () =>
    router.push({
      pathname: '/chat/fullscreenInput',
      params: {
        inputId: editId,
        value: returnedText || value,
        placeholder: editorPlaceholder ?? (hasEditorGuide(editId) ? undefined : placeholder),
      },
    });

  return (
    <View>
      <TextInput
        {...input}
        multiline
        numberOfLines={12}
        value={value}
        placeholder={placeholder}
        onChangeText={onChangeText}
        className={cn('min-h-10 pb-10 pr-10 text-base text-text', className)}
        style={[{ textAlignVertical: 'top' }, style]}
      />
      <View pointerEvents="box-none" className="absolute inset-0 items-end justify-end">
        <Button accessibilityLabel={t('全屏编辑')} className="h-11 w-11 p-2" onPress={openEditor}>
          <ResizeFullScreen size={18} color={rgbToHex(colors.textMuted)} />
        </Button>
      </View>
    </View>
  );
}
