import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { showErrorToast } from '@/core/api';
import { getAppLanguage, type AppLanguage } from '@/core/i18n';
import { Checked } from '@/ui/icons';
import {
  FullScreenLoading,
  goBackOrToTabs,
  Navbar,
  SettingGroup,
  ThemedText,
  useScreenTaskStarter,
} from '@/ui/kit';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';
import { APP_LANGUAGES, changeAppLanguage } from './appLanguages';
import { BottomButton } from './BottomButton';
import { RadioRow } from './RadioRow';

/**
 * The screen on which users choose the app's language. The choice takes effect after a
 * confirmation.
 */
export function Language() {
  const { t } = useTranslation();
  const [chosen, setChosen] = useState<AppLanguage>(getAppLanguage);
  const { isBusy: isChanging, run } = useExclusiveTask();
  const beginWork = useScreenTaskStarter();

  const changeLanguageAndLeave = async () => {
    const { isStillCurrent } = beginWork();
    try {
      await changeAppLanguage(chosen);
      if (isStillCurrent()) goBackOrToTabs();
    } catch (error) {
      // Browsers download the translations when a language is chosen for the first time, which can
      // fail.
      showErrorToast(error, t('更新失败，请重试'));
    }
  };

  const confirm = () => {
    if (chosen === getAppLanguage()) goBackOrToTabs();
    else void run(changeLanguageAndLeave);
  };

  return (
    <View className="flex-1 bg-background">
      <Navbar transparent title={t('多语言')} />
      <ScrollView contentContainerClassName="px-4 pb-8 pt-1">
        <ThemedText type="comment" className="mb-3 px-4 text-text/70">
          {t('此处仅设定 App 界面语言，不会影响角色对话语言。')}
        </ThemedText>
        <View role="radiogroup" aria-label={t('多语言')}>
          <SettingGroup>
            {APP_LANGUAGES.map(({ value, label }) => (
              <RadioRow
                key={value}
                label={label}
                isChosen={value === chosen}
                icon={value === chosen ? <Checked /> : null}
                onPress={() => setChosen(value)}
              />
            ))}
          </SettingGroup>
        </View>
      </ScrollView>
      <BottomButton text={t('确定')} onPress={confirm} />
      <FullScreenLoading visible={isChanging} />
    </View>
  );
}
