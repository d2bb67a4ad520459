import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { configAtom, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import {
  FullScreenLoading,
  Navbar,
  SettingGroup,
  SettingRow,
  useScreenTask,
  useUnsavedChanges,
} from '@/ui/kit';
import { BottomButton } from '../BottomButton';
import { LinkRow } from '../LinkRow';
import { BackgroundMessageFields } from './BackgroundMessageFields';
import {
  arePreferencesEqual,
  capPreferences,
  findPreferenceProblem,
  pickPreferences,
  type ChatPreferences,
} from './preferenceFields';
import { savePreferences } from './savePreferences';

/** The screen with the chat preferences. The first group of settings is saved with a button. */
export function Preference() {
  const { t } = useTranslation();
  const stored = useAtomValue(configAtom);
  const [preferences, setPreferences] = useState(() => pickPreferences(stored));
  const change = (changes: ChatPreferences) =>
    setPreferences((current) => ({ ...current, ...changes }));

  const [isSaving, setIsSaving] = useState(false);
  const beginWork = useScreenTask();
  const save = async () => {
    if (isSaving) return;
    const next = capPreferences(preferences);
    const problem = findPreferenceProblem(next);
    if (problem) return toast.error(t(problem));
    setPreferences(next);
    setIsSaving(true);
    const signal = getSessionSignal();
    const { isStillCurrent } = beginWork();
    try {
      await rejectIfAborted(signal, savePreferences(next));
      toast.success(t('保存成功'));
      if (isStillCurrent()) leave();
    } catch (error) {
      // The preferences are already stored on the device. Only the upload to the server has failed.
      showErrorToast(error, t('保存失败，请稍后重试'));
    } finally {
      setIsSaving(false);
    }
  };
  const hasChanges = !arePreferencesEqual(preferences, stored);
  const leave = useUnsavedChanges({ hasChanges, isSaving, save });

  const toggleWritingFirst = (backgroundMessage: boolean) => {
    sensorTrack.click(backgroundMessage ? 'turn_on_click' : 'turn_off_click', {
      content_info: { title: 'started_by_role' },
    });
    change({ backgroundMessage });
  };
  const tapSuffix =
    stored.tapSuffixMode === 'custom' ? (stored.tapSuffixText ?? '') : t('智能生成');

  return (
    <View className="flex-1 bg-background">
      <Navbar transparent title={t('聊天偏好设置')} />
      <ScrollView
        className="flex-1"
        keyboardShouldPersistTaps="handled"
        contentContainerClassName="gap-3 px-4 pb-8 pt-3"
      >
        <SettingGroup>
          <SettingRow
            title={t('角色主动发消息')}
            note={t('开启时，角色可能会主动给你发消息；该功能会消耗 Pirra')}
            isOn={!!preferences.backgroundMessage}
            onToggle={toggleWritingFirst}
          />
          {preferences.backgroundMessage ? (
            <BackgroundMessageFields preferences={preferences} onChange={change} />
          ) : null}
        </SettingGroup>
        <SettingGroup>
          <LinkRow
            title={t('拍一拍')}
            note={t('设置角色拍一拍我的后缀')}
            value={tapSuffix}
            name="settings_tickle"
            to="/more/tap-suffix"
          />
        </SettingGroup>
        <SettingGroup>
          <SettingRow title={t('翻译')} onPress={() => router.navigate('/more/translate')} />
        </SettingGroup>
      </ScrollView>
      <BottomButton text={t('保存')} onPress={() => void save()} />
      <FullScreenLoading visible={isSaving} />
    </View>
  );
}
