import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { getAppLanguage, LANGUAGE_MAP } from '@/core/i18n';
import { configAtom, useAtom } from '@/core/state';
import { Navbar, SettingGroup, SettingRow } from '@/ui/kit';
import { TranslateIcon } from './TranslateIcon';
import { TranslationTargetLanguageSheet } from './TranslationTargetLanguageSheet';

export function TranslatePage() {
  const { t } = useTranslation();
  const [config, setConfig] = useAtom(configAtom);
  const [isChoosing, setIsChoosing] = useState(false);
  const target = config.translateLanguage || getAppLanguage();

  const switchAutoTranslate = (autoTranslate: boolean) => {
    setConfig((stored) => ({ ...stored, autoTranslate }));
    sensorTrack.click(autoTranslate ? 'turn_on_click' : 'turn_off_click', {
      content_info: { title: 'auto_translate' },
    });
  };
  const saveLanguage = (translateLanguage: string) => {
    setConfig((stored) => ({ ...stored, translateLanguage }));
    setIsChoosing(false);
    sensorTrack.click('edit_settings_click', {
      content_info: { id: translateLanguage, type: 'language' },
    });
  };

  return (
    <View className="flex-1 bg-background">
      <Navbar transparent title={t('翻译')} />
      <ScrollView contentContainerClassName="gap-5 px-4 pb-8 pt-5">
        <View className="mb-3 h-24 w-24 items-center justify-center self-center rounded-full bg-primary/20">
          <TranslateIcon />
        </View>
        <SettingGroup note={t('在聊天中使用翻译功能时，文字将会被翻译为所选语言')}>
          <SettingRow
            title={t('将文字翻译为')}
            value={LANGUAGE_MAP[target]}
            onPress={() => setIsChoosing(true)}
          />
        </SettingGroup>
        <SettingGroup note={t('开启后，聊天中收到的消息将会被自动翻译')}>
          <SettingRow
            title={t('自动翻译')}
            isOn={!!config.autoTranslate}
            onToggle={switchAutoTranslate}
          />
        </SettingGroup>
      </ScrollView>
      {isChoosing ? (
        <TranslationTargetLanguageSheet
          current={target}
          onSave={saveLanguage}
          onClose={() => setIsChoosing(false)}
        />
      ) : null}
    </View>
  );
}
