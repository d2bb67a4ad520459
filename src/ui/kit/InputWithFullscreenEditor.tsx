import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { TextInput, View, type TextInputProps } from 'react-native';
import { cn } from '@/core/app';
import { rgbToHex } from '../theme/colorFormats';
import { useTheme } from '../theme/useTheme';
import { Button } from './Button';
import { hasWritingGuide, type FullscreenFieldId } from './fullscreenFieldId';
import { passToFullscreenEditor } from './fullscreenEditorText';
import { FullScreenIcon } from './glyphs/FullScreenIcon';
import { useStableCallbacks } from './useStableCallbacks';

interface InputWithFullscreenEditorProps extends TextInputProps {
  /** Determines the title and the length limit in the full-screen editor. */
  inputId: FullscreenFieldId;
  editorPlaceholder?: string;
}

/** A multiline text field with a button that opens the text in the full-screen editor. */
export function InputWithFullscreenEditor({
  inputId,
  editorPlaceholder,
  value,
  placeholder,
  onChangeText,
  className,
  style,
  ...input
}: InputWithFullscreenEditorProps) {
  const { colors } = useTheme();
  const { t } = useTranslation();
  const router = useRouter();
  // The form may re-render while the editor is open, so call its latest callback when the editor
  // saves.
  const { onSave } = useStableCallbacks({ onSave: (text: string) => onChangeText?.(text) });

  const openEditor = () => {
    // Do not pass the text as a parameter of the route, because it may be long. The placeholder is
    // a parameter, so that the editor still has it after a page reload.
    passToFullscreenEditor({ inputId, text: value ?? '', onSave });
    router.push({
      pathname: '/chat/fullscreenInput',
      params: {
        inputId,
        placeholder: editorPlaceholder ?? (hasWritingGuide(inputId) ? undefined : placeholder),
      },
    });
  };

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
          <FullScreenIcon size={18} color={rgbToHex(colors.textMuted)} />
        </Button>
      </View>
    </View>
  );
}
