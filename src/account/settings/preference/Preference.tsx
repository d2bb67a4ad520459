import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { configAtom, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import {
  FullScreenLoading,
  Navbar,
  SettingGroup,
  SettingRow,
  useScreenWork,
  useUnsavedChanges,
} from '@/ui/kit';
import { FootButton } from '../FootButton';
import { LinkRow } from '../LinkRow';
import { BackgroundMessageFields } from './BackgroundMessageFields';
import {
  findPreferenceFault,
  isSamePreferences,
  limitPreferences,
  pickPreferences,
  type Preferences,
} from './preferenceFields';
import { savePreferences } from './savePreferences';

/** How roles behave in chats. The first card holds once it is saved. */
export function Preference() {
  const { t } = useTranslation();
  const stored = useAtomValue(configAtom);
  const [preferences, setPreferences] = useState(() => pickPreferences(stored));
  const change = (changes: Preferences) =>
    setPreferences((current) => ({ ...current, ...changes }));

  const [isSaving, setIsSaving] = useState(false);
  const begin = useScreenWork();
  const save = async () => {
    if (isSaving) return;
    const next = limitPreferences(preferences);
    const fault = findPreferenceFault(next);
    if (fault) return toast.error(t(fault));
    setPreferences(next);
    setIsSaving(true);
    const signal = getSessionSignal();
    const { isHere } = begin();
    try {
      await rejectIfAborted(signal, savePreferences(next));
      toast.success(t('保存成功'));
      if (isHere()) leave();
    } catch (error) {
      // They hold on this device.
      tellOnce(error, t('保存失败，请稍后重试'));
    } finally {
      setIsSaving(false);
    }
  };
  const hasChanges = !isSamePreferences(preferences, stored);
  const leave = useUnsavedChanges({ hasChanges, isSaving, save });

  const switchWritingFirst = (backgroundMessage: boolean) => {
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
            onToggle={switchWritingFirst}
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
      <FootButton text={t('保存')} onPress={() => void save()} />
      <FullScreenLoading visible={isSaving} />
    </View>
  );
}
