import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { normalizeLanguageTag } from '@/core/i18n';
import { useTheme } from '@/ui/theme';
import { APP_LANGUAGES, changeAppLanguage } from './appLanguages';
import { ChoiceSheet } from './ChoiceSheet';
import { LogoutRow } from './LogoutRow';
import { ProfileHead } from './ProfileHead';
import { SettingRow } from './SettingRow';

const CARD = 'mt-4 w-full overflow-hidden rounded-3xl bg-surface';

/** The user's own tab. */
export function ProfileScreen() {
  const { t, i18n } = useTranslation();
  const { top } = useSafeAreaInsets();
  const { colorSchemePreference, setColorSchemePreference } = useTheme();
  const [open, setOpen] = useState<'language' | 'scheme'>();
  const close = () => setOpen(undefined);

  const language = normalizeLanguageTag(i18n.language);
  const schemes = [
    { value: 'system', label: t('跟随系统设置') },
    { value: 'light', label: t('浅色') },
    { value: 'dark', label: t('深色') },
  ] as const;
  const labelOf = <T extends string>(choices: readonly { value: T; label: string }[], value: T) =>
    choices.find((choice) => choice.value === value)?.label;

  return (
    <ScrollView
      className="flex-1 bg-background"
      contentContainerClassName="items-center px-4 pb-8"
      contentContainerStyle={{ paddingTop: top + 48 }}
    >
      <ProfileHead />
      <View className={CARD}>
        <SettingRow
          title={t('多语言')}
          value={labelOf(APP_LANGUAGES, language)}
          onPress={() => setOpen('language')}
        />
        <View className="mx-4 h-px bg-border" />
        <SettingRow
          title={t('深色模式')}
          value={labelOf(schemes, colorSchemePreference)}
          onPress={() => setOpen('scheme')}
        />
      </View>
      <View className={CARD}>
        <LogoutRow />
      </View>

      {open === 'language' ? (
        <ChoiceSheet
          title={t('多语言')}
          note={t('此处仅设定 App 界面语言，不会影响角色对话语言。')}
          choices={APP_LANGUAGES}
          value={language}
          onChoose={(code) => void changeAppLanguage(code)}
          onClose={close}
        />
      ) : null}
      {open === 'scheme' ? (
        <ChoiceSheet
          title={t('深色模式')}
          choices={schemes}
          value={colorSchemePreference}
          onChoose={setColorSchemePreference}
          onClose={close}
        />
      ) : null}
    </ScrollView>
  );
}
