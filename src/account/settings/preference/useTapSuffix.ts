import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { checkText } from '@/core/moderation';
import { updateConfig } from '@/core/profile';
import { configAtom, store, useAtomValue } from '@/core/state';
import type { ChatConfig } from '@/model';
import { toast } from '@/platform/toast';
import { useScreenTask } from '@/ui/kit';

/** The maximum length of the text, in UTF-16 code units. */
const MAX_SUFFIX_LENGTH = 20;

type TapSuffixMode = NonNullable<ChatConfig['tapSuffixMode']>;

/** Returns the state of the screen on which users edit the text after "X nudged you". */
export function useTapSuffix(onSaved: () => void) {
  const { t } = useTranslation();
  const { tapSuffixMode: storedMode = 'auto', tapSuffixText: storedText = '' } =
    useAtomValue(configAtom);
  const [mode, setMode] = useState<TapSuffixMode>(storedMode);
  const [text, setText] = useState(storedText);
  const [isSaving, setIsSaving] = useState(false);
  const beginWork = useScreenTask();
  const suffix = text.trim();
  const isTooLong = suffix.length > MAX_SUFFIX_LENGTH;

  const choose = (next: TapSuffixMode) => {
    setMode(next);
    if (next === 'custom' && !suffix) setText(storedText);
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
      if (isCustom && suffix) {
        const { isApproved } = await checkText(suffix, 'CHAT_INPUT');
        if (!isApproved) {
          toast.error(t('后缀包含敏感词，请修改后重试'), { id: 'tap-suffix-sensitive-word' });
          return;
        }
      }
      const { tapSuffixText, ...otherSettings } = store.get(configAtom);
      const config: ChatConfig = { ...otherSettings, tapSuffixMode: mode };
      if (isCustom) config.tapSuffixText = suffix;
      store.set(configAtom, config);
      await updateConfig(config);
      toast.success(t('保存成功'));
      if (isStillCurrent()) onSaved();
    } catch (error) {
      showErrorToast(error, t('保存失败，请稍后重试'));
    } finally {
      setIsSaving(false);
    }
  };

  const hasChanges = mode !== storedMode || suffix !== storedText;
  const canSave = hasChanges && !isSaving;
  return { mode, choose, text, setText, isTooLong, isSaving, canSave, save };
}
