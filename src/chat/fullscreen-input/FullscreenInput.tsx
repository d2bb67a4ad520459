import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TextInput, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/core/app';
import { useRouteParams } from '@/core/routes';
import { MODAL_TOAST } from '@/platform/toast';
import { fullscreenInputTitleMap, type FullscreenInputId } from '@/roles/contacts';
import {
  goBackOrToTabs,
  GradientButton,
  Navbar,
  ThemedText,
  Toaster,
  useKeyboardSpace,
  useLengthLimit,
  useScreenWork,
  useUnsavedChanges,
} from '@/ui/kit';
import { getFullscreenText } from '@/ui/kit/fullscreenText';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { usePersonaEditor } from './usePersonaEditor';

/** What opens the editor. The text itself is handed over beside the address. */
type FullscreenInputParams = {
  inputId?: string;
  placeholder?: string;
  /** The role that is told about the user. */
  contactId?: string;
};

interface Field {
  titleKey?: string;
  maxLength?: number;
  placeholderKey?: string;
}

const getField = (inputId?: string): Field =>
  inputId && Object.hasOwn(fullscreenInputTitleMap, inputId)
    ? fullscreenInputTitleMap[inputId as FullscreenInputId]
    : {};

/** One long text at full height. */
export function FullscreenInput() {
  const { t } = useTranslation();
  const { colors, colorScheme } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const begin = useScreenWork();
  const { inputId, placeholder, contactId } = useRouteParams<FullscreenInputParams>();
  const { titleKey, maxLength, placeholderKey } = getField(inputId);

  const [handed] = useState(() => getFullscreenText(inputId));
  const persona = usePersonaEditor(contactId);
  const isPersona = inputId === 'myPersona' && contactId !== undefined;
  const startText = isPersona ? persona.text : (handed?.text ?? '');
  const [text, setText] = useState(startText);
  const limited = useLengthLimit({
    value: text,
    maxLength,
    onChangeText: setText,
  });
  const hasChanges = text !== startText;

  // After a reload the form that waits for the text is gone too.
  const isLost = !isPersona && !handed;
  useEffect(() => {
    if (isLost) goBackOrToTabs();
  }, [isLost]);

  const save = async () => {
    const { isHere } = begin();
    if (isPersona && !(await persona.save(text, setText))) return;
    if (!isPersona) handed?.onSave(text);
    if (isHere()) leave();
  };
  const leave = useUnsavedChanges({ hasChanges, isSaving: persona.isSaving, save });

  return (
    <View className="flex-1 bg-background">
      {/* An iPhone lays it as a sheet below the status bar. */}
      <Navbar hidePadding={isIos} title={titleKey && t(titleKey)} />
      <Animated.View className="flex-1" style={useKeyboardSpace(bottom)}>
        <TextInput
          multiline
          {...limited}
          accessibilityLabel={titleKey && t(titleKey)}
          placeholder={placeholder || t(placeholderKey ?? '请输入内容')}
          placeholderTextColor={rgbToRgba(colors.text, 0.6)}
          keyboardAppearance={colorScheme}
          className="mx-4 mt-3 flex-1 rounded-[20px] bg-surface p-4 text-[16px] leading-6 text-text"
          style={{ textAlignVertical: 'top' }}
        />
        <View className="px-6 pt-2" style={{ paddingBottom: bottom + 20 }}>
          <ThemedText type="sm" className="mb-2 self-end text-text/70">
            {`${text.length}/${maxLength ?? ''}`}
          </ThemedText>
          <GradientButton
            text={t('保存')}
            disabled={!hasChanges}
            isBusy={persona.isSaving}
            onPress={() => void save()}
          />
        </View>
      </Animated.View>
      <Toaster providerKey={MODAL_TOAST} />
    </View>
  );
}
