import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TextInput, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { isIos } from '@/core/app';
import { useRouteParams } from '@/core/routes';
import { MODAL_TOAST_PROVIDER, toast } from '@/platform/toast';
import { fullscreenInputTitleMap, useContact, type FullscreenInputId } from '@/roles/contacts';
import {
  goBackOrToTabs,
  GradientButton,
  Navbar,
  ThemedText,
  Toaster,
  useKeyboardSpace,
  useLengthLimit,
  useScreenTask,
  useUnsavedChanges,
} from '@/ui/kit';
import { getFullscreenEditorText } from '@/ui/kit/fullscreenText';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { checkPersona, savePersona } from './persona';

type FullscreenInputParams = {
  /** Identifies the text that the user edits. Determines the title and the length limit. */
  inputId?: string;
  placeholder?: string;
  /** The contact id of the role. Only set if the user edits their persona for this role. */
  contactId?: string;
};

/**
 * A screen with a large text field. The user edits either a field of a form, or their persona for a
 * role (the description of themselves that the role gets).
 */
export function FullscreenInput() {
  const { inputId, placeholder, contactId } = useRouteParams<FullscreenInputParams>();
  if (inputId === 'myPersona' && contactId !== undefined) {
    return <PersonaEditor contactId={contactId} placeholder={placeholder} />;
  }
  return <FormTextEditor inputId={inputId} placeholder={placeholder} />;
}

interface FormTextEditorProps {
  inputId?: string;
  placeholder?: string;
}

/** Edits a field of a form. The form on the previous screen provides the text and saves it. */
function FormTextEditor({ inputId, placeholder }: FormTextEditorProps) {
  const [formText] = useState(() => getFullscreenEditorText(inputId));

  // After the user has reloaded the page in a browser, the form and its text are lost.
  const isFormLost = formText === undefined;
  useEffect(() => {
    if (isFormLost) goBackOrToTabs();
  }, [isFormLost]);

  return (
    <TextEditor
      inputId={inputId}
      placeholder={placeholder}
      savedText={formText?.text ?? ''}
      onSave={async (text) => {
        formText?.onSave(text);
        return true;
      }}
    />
  );
}

const LOADING_TOAST = { id: 'myPersona-loading', providerKey: MODAL_TOAST_PROVIDER };

interface PersonaEditorProps {
  contactId: string;
  placeholder?: string;
}

/** Edits the user's persona for a role, and saves the persona on the server. */
function PersonaEditor({ contactId, placeholder }: PersonaEditorProps) {
  const { t } = useTranslation();
  const { contact, updateContact } = useContact(contactId);
  const [isSaving, setIsSaving] = useState(false);
  const roleName = contact?.name ?? '';
  useFocusEffect(
    useCallback(() => {
      sensorTrack.setPathname('/chat/fullscreenInput');
      sensorTrack.updatePageInfo({ id: contactId, title: roleName, type: 'ROLE' });
      sensorTrack.pageView();
    }, [contactId, roleName]),
  );

  const checkAndSave = async (
    serverId: string | undefined,
    text: string,
    replaceText: (text: string) => void,
  ): Promise<boolean> => {
    toast.loading(t('创建中'), LOADING_TOAST);
    const approvedText = await checkPersona(text, replaceText);
    toast.dismiss(LOADING_TOAST.id);
    if (approvedText === null) return false;

    const result = await savePersona(serverId, approvedText);
    if (!result.success) {
      const reason = result.hasDeletedOnServer
        ? t('当前角色已在其他设备删除，请重新创建角色')
        : t('保存失败，请稍后重试');
      showErrorToast(result.error, reason, { providerKey: MODAL_TOAST_PROVIDER });
      return false;
    }
    updateContact('myPersona', approvedText);
    toast.success(t('保存成功'));
    return true;
  };

  return (
    <TextEditor
      inputId="myPersona"
      placeholder={placeholder}
      savedText={contact?.myPersona ?? ''}
      isSaving={isSaving}
      onSave={async (text, replaceText) => {
        if (!contact || isSaving) return false;
        setIsSaving(true);
        try {
          return await checkAndSave(contact.serverId, text, replaceText);
        } finally {
          setIsSaving(false);
        }
      }}
    />
  );
}

interface FieldTexts {
  titleKey?: string;
  maxLength?: number;
  placeholderKey?: string;
}

/**
 * Returns the title, the length limit and the placeholder. `inputId` comes from the URL, so it can
 * have any value.
 */
const getFieldTexts = (inputId?: string): FieldTexts =>
  inputId && Object.hasOwn(fullscreenInputTitleMap, inputId)
    ? fullscreenInputTitleMap[inputId as FullscreenInputId]
    : {};

interface TextEditorProps {
  inputId?: string;
  placeholder?: string;
  savedText: string;
  isSaving?: boolean;
  /**
   * Saves the text. Resolves to whether the editor can close. If it cannot, the user has seen the
   * reason. `replaceText` changes the text in the editor.
   */
  onSave: (text: string, replaceText: (text: string) => void) => Promise<boolean>;
}

function TextEditor({
  inputId,
  placeholder,
  savedText,
  isSaving = false,
  onSave,
}: TextEditorProps) {
  const { t } = useTranslation();
  const { colors, colorScheme } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const beginSaving = useScreenTask();
  const { titleKey, maxLength, placeholderKey } = getFieldTexts(inputId);
  const title = titleKey && t(titleKey);

  const [text, setText] = useState(savedText);
  const inputProps = useLengthLimit({ value: text, maxLength, onChangeText: setText });
  const hasChanges = text !== savedText;

  const save = async () => {
    const { isStillCurrent } = beginSaving();
    const isSaved = await onSave(text, setText);
    if (isSaved && isStillCurrent()) leave();
  };
  const leave = useUnsavedChanges({ hasChanges, isSaving, save });

  return (
    <View className="flex-1 bg-background">
      {/*
       * No padding for the status bar is needed on iPhones, because the screen is a sheet below the
       * status bar.
       */}
      <Navbar hidePadding={isIos} title={title} />
      <Animated.View className="flex-1" style={useKeyboardSpace(bottom)}>
        <TextInput
          multiline
          {...inputProps}
          accessibilityLabel={title}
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
            isBusy={isSaving}
            onPress={() => void save()}
          />
        </View>
      </Animated.View>
      <Toaster providerKey={MODAL_TOAST_PROVIDER} />
    </View>
  );
}
