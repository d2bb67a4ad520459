import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { configAtom, useAtomValue } from '@/core/state';
import { FullScreenLoading, Navbar, SettingGroup, SettingRow } from '@/ui/kit';
import { BottomButton } from '../BottomButton';
import { LinkRow } from '../LinkRow';
import { ProactiveMessageFields } from './ProactiveMessageFields';
import { usePreferenceForm } from './usePreferenceForm';

/**
 * The screen with the chat preferences. The save button applies only to the first group of
 * settings.
 */
export function Preference() {
  const { t } = useTranslation();
  const { preferences, change, isSaving, save } = usePreferenceForm();
  const { tapSuffixMode, tapSuffixText = '' } = useAtomValue(configAtom);

  const toggleProactiveMessages = (backgroundMessage: boolean) => {
    sensorTrack.click(backgroundMessage ? 'turn_on_click' : 'turn_off_click', {
      content_info: { title: 'started_by_role' },
    });
    change({ backgroundMessage });
  };
  const tapSuffix = tapSuffixMode === 'custom' ? tapSuffixText : t('智能生成');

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
            onToggle={toggleProactiveMessages}
          />
          {preferences.backgroundMessage ? (
            <ProactiveMessageFields preferences={preferences} onChange={change} />
          ) : null}
        </SettingGroup>
        <SettingGroup>
          <LinkRow
            title={t('拍一拍')}
            note={t('设置角色拍一拍我的后缀')}
            value={tapSuffix}
            analyticsName="settings_tickle"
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
