import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { atomStore, configAtom, useAtomValue } from '@/core/state';
import type { ChatConfig } from '@/model';
import { toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import { storeAndUploadConfig } from './saveGlobalChatPreferences';

/**
 * The maximum length of the text, in UTF-16 code units. If you change it, also change the number in
 * the error message.
 */
const MAX_NUDGE_TEXT_LENGTH = 20;

type NudgeTextMode = NonNullable<ChatConfig['tapSuffixMode']>;

/**
 * Returns the configuration with a new setting for the text after "X nudged you". In the mode
 * "auto", the AI writes this text, so `nudgeText` is ignored.
 */
function withNudgeText(config: ChatConfig, mode: NudgeTextMode, nudgeText: string): ChatConfig {
  const { tapSuffixText: _, ...otherFields } = config;
  return mode === 'custom'
    ? { ...otherFields, tapSuffixMode: mode, tapSuffixText: nudgeText }
    : { ...otherFields, tapSuffixMode: mode };
}

/**
 * Asks the moderation service whether the text after "X nudged you" is allowed. If not, shows a
 * toast. Rejects if the service cannot be reached, or if the user signs out.
 */
async function isNudgeTextAllowed(nudgeText: string): Promise<boolean> {
  // An empty text means that the user wants no text after "X nudged you".
  if (!nudgeText) return true;
  const { isApproved } = await checkText(nudgeText, 'CHAT_INPUT');
  const toastOptions = { id: 'tap-suffix-sensitive-word' };
  if (!isApproved) toast.error(i18n.t('后缀包含敏感词，请修改后重试'), toastOptions);
  return isApproved;
}

/**
 * Returns the state of the screen on which users edit the text after "X nudged you". The
 * configuration calls this text "tap suffix".
 */
export function useNudgeTextForm(onSaved: () => void) {
  const { t } = useTranslation();
  const { tapSuffixMode: storedMode = 'auto', tapSuffixText: storedText = '' } =
    useAtomValue(configAtom);
  const [mode, setMode] = useState<NudgeTextMode>(storedMode);
  const [typedText, setTypedText] = useState(storedText);
  const [isSaving, setIsSaving] = useState(false);
  /**
   * Whether the last save has failed. In that case, the device may have stored changes that the
   * server does not have. So let the user save again, even if nothing has changed since then.
   */
  const [hasSaveFailed, setHasSaveFailed] = useState(false);
  const beginWork = useScreenTaskStarter();
  const trimmedText = typedText.trim();
  const isTooLong = trimmedText.length > MAX_NUDGE_TEXT_LENGTH;

  const choose = (next: NudgeTextMode) => {
    setMode(next);
    // Show the stored text again if the user has emptied the field.
    if (next === 'custom' && !trimmedText) setTypedText(storedText);
  };

  const save = async () => {
    const isCustom = mode === 'custom';
    if (isCustom && isTooLong) {
      toast.error(t('最多可输入 20 个文字'), { id: 'tap-suffix-max-length' });
      return;
    }
    setIsSaving(true);
    const { isStillCurrent } = beginWork();
    try {
      if (isCustom) {
        const isApproved = await isNudgeTextAllowed(trimmedText);
        if (!isApproved) return;
      }
      await storeAndUploadConfig(withNudgeText(atomStore.get(configAtom), mode, trimmedText));
      setHasSaveFailed(false);
      toast.success(t('保存成功'));
      if (isStillCurrent()) onSaved();
    } catch (error) {
      setHasSaveFailed(true);
      showErrorToast(error, t('保存失败，请稍后重试'));
    } finally {
      setIsSaving(false);
    }
  };

  const isTextChanged = mode === 'custom' && trimmedText !== storedText;
  const hasChanges = mode !== storedMode || isTextChanged;
  const canSave = (hasChanges || hasSaveFailed) && !isSaving;
  return {
    mode,
    choose,
    text: typedText,
    setText: setTypedText,
    isTooLong,
    isSaving,
    canSave,
    save,
  };
}
