import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { tellOnce } from '@/core/api';
import { checkText } from '@/core/moderation';
import { updateConfig } from '@/core/profile';
import { configAtom, store, useAtomValue } from '@/core/state';
import type { ChatConfig } from '@/model';
import { toast } from '@/platform/toast';
import { useScreenWork } from '@/ui/kit';

/** In UTF-16 code units. */
const MAX_LENGTH = 20;

type Mode = NonNullable<ChatConfig['tapSuffixMode']>;

/** The words that follow when a role taps the user: the choice, and how it is saved. */
export function useTapSuffix(onSaved: () => void) {
  const { t } = useTranslation();
  const { tapSuffixMode: storedMode = 'auto', tapSuffixText: storedText = '' } =
    useAtomValue(configAtom);
  const [mode, setMode] = useState<Mode>(storedMode);
  const [text, setText] = useState(storedText);
  const [isSaving, setIsSaving] = useState(false);
  const begin = useScreenWork();
  const suffix = text.trim();
  const isTooLong = suffix.length > MAX_LENGTH;

  const choose = (next: Mode) => {
    setMode(next);
    if (next === 'custom' && !suffix) setText(storedText);
  };

  const refuse = (reason: string, id: string) => void toast.error(t(reason), { id });

  const save = async () => {
    const isCustom = mode === 'custom';
    if (isCustom && isTooLong) return refuse('最多可输入 20 个文字', 'tap-suffix-max-length');
    setIsSaving(true);
    const { isHere } = begin();
    try {
      if (isCustom && suffix && !(await checkText(suffix, 'CHAT_INPUT')).isApproved) {
        return refuse('后缀包含敏感词，请修改后重试', 'tap-suffix-sensitive-word');
      }
      const { tapSuffixText, ...others } = store.get(configAtom);
      const config: ChatConfig = {
        ...others,
        tapSuffixMode: mode,
        ...(isCustom && { tapSuffixText: suffix }),
      };
      store.set(configAtom, config);
      await updateConfig(config);
      toast.success(t('保存成功'));
      if (isHere()) onSaved();
    } catch (error) {
      tellOnce(error, t('保存失败，请稍后重试'));
    } finally {
      setIsSaving(false);
    }
  };

  const hasChanges = mode !== storedMode || suffix !== storedText;
  const canSave = hasChanges && !isSaving;
  return { mode, choose, text, setText, isTooLong, isSaving, canSave, save };
}
