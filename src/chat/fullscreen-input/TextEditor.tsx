import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/core/app';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import { fullscreenInputTitleMap, type LongTextFieldId } from '@/roles/contacts';
import {
  GradientButton,
  LimitedTextInput,
  Navbar,
  ThemedText,
  Toaster,
  useKeyboardPadding,
  useSaveAndLeave,
} from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';

interface FieldSettings {
  titleKey?: string;
  maxLength?: number;
  placeholderKey?: string;
}

/**
 * Returns the title, the length limit and the placeholder. `inputId` comes from the URL, so it can
 * have any value.
 */
const getFieldSettings = (inputId?: string): FieldSettings =>
  inputId && Object.hasOwn(fullscreenInputTitleMap, inputId)
    ? fullscreenInputTitleMap[inputId as LongTextFieldId]
    : {};

interface TextEditorProps {
  inputId?: string;
  placeholder?: string;
  /**
   * The stored text. The editor shows it at first, and asks before closing if the user's text differs
   * from it.
   */
  savedText: string;
  /** Saves the text. Must show its own errors and never reject. */
  onSave: (text: string) => Promise<TextEditorSaveResult>;
}

export interface TextEditorSaveResult {
  /** Whether the text was saved. If so, the editor closes. */
  isSaved: boolean;
  /** The text to show in the editor after `onSave`. Moderation may have removed sensitive words. */
  text: string;
}

/**
 * A full-screen text field with a save button. Asks the user before closing with unsaved changes.
 */
export function TextEditor({ inputId, placeholder, savedText, onSave }: TextEditorProps) {
  const { t } = useTranslation();
  const { colors, colorScheme } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const keyboardPaddingStyle = useKeyboardPadding(bottom);
  const { titleKey, maxLength, placeholderKey } = getFieldSettings(inputId);
  const title = titleKey && t(titleKey);

  const [text, setText] = useState(savedText);
  const hasChanges = text !== savedText;
  const { isSaving, saveAndLeave } = useSaveAndLeave({
    hasChanges,
    async save() {
      const result = await onSave(text);
      setText(result.text);
      return result.isSaved;
    },
  });

  return (
    <View className="flex-1 bg-background">
      {/*
       * No padding for the status bar is needed on iPhones, because the screen is a sheet below the
       * status bar.
       */}
      <Navbar hidePadding={isIos} title={title} />
      <Animated.View className="flex-1" style={keyboardPaddingStyle}>
        <LimitedTextInput
          multiline
          value={text}
          maxLength={maxLength}
          onChangeText={setText}
          // The editor closes after saving, so text typed in the meantime would be lost.
          editable={!isSaving}
          accessibilityLabel={title}
          placeholder={placeholder || t(placeholderKey ?? '请输入内容')}
          placeholderTextColor={rgbToRgba(colors.text, 0.6)}
          keyboardAppearance={colorScheme}
          className="mx-4 mt-3 flex-1 rounded-[20px] bg-surface p-4 text-[16px] leading-6 text-text"
          style={{ textAlignVertical: 'top' }}
        />
        <View className="px-6 pt-2" style={{ paddingBottom: bottom + 20 }}>
          {maxLength ? (
            <ThemedText type="sm" className="mb-2 self-end text-text/70">
              {`${text.length}/${maxLength}`}
            </ThemedText>
          ) : null}
          <GradientButton
            text={t('保存')}
            disabled={!hasChanges}
            isBusy={isSaving}
            onPress={() => void saveAndLeave()}
          />
        </View>
      </Animated.View>
      <Toaster providerKey={MODAL_TOAST_PROVIDER_KEY} />
    </View>
  );
}
