import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { Navbar, SettingGroup, SettingRow } from '@/ui/kit';
import { rgbToHex, useTheme, type ColorScheme } from '@/ui/theme';
import { ColorSchemeOption } from './ColorSchemeOption';

const track = (content: ColorScheme | 'auto') =>
  sensorTrack.click('edit_settings_click', { content_info: { title: 'dark_mode', content } });

/**
 * The screen on which users choose light mode, dark mode or the system's setting. The choice takes
 * effect immediately.
 */
export function DarkModeScreen() {
  const { t } = useTranslation();
  const { colors, colorScheme, colorSchemePreference, setColorSchemePreference } = useTheme();
  const followsSystem = colorSchemePreference === 'system';

  const chooseScheme = (scheme: ColorScheme) => {
    track(scheme);
    setColorSchemePreference(scheme);
  };
  const setFollowsSystem = (isOn: boolean) => {
    // If the user no longer wants to follow the system's setting, keep the colours that are visible
    // now.
    if (!isOn) return chooseScheme(colorScheme);
    track('auto');
    setColorSchemePreference('system');
  };

  const options = [
    { scheme: 'light', label: t('浅色') },
    { scheme: 'dark', label: t('深色') },
  ] as const;

  return (
    <View className="flex-1 bg-background">
      <Navbar transparent title={t('深色模式')} />
      <ScrollView contentContainerClassName="px-4 pb-8 pt-3">
        <SettingGroup>
          <View
            role="radiogroup"
            aria-label={t('深色模式')}
            className="flex-row justify-center gap-6 pb-6 pt-7"
          >
            {options.map(({ scheme, label }) => (
              <ColorSchemeOption
                key={scheme}
                scheme={scheme}
                label={label}
                selected={colorScheme === scheme}
                selectedColor={rgbToHex(colors.primary)}
                unselectedColor={rgbToHex(colors.textMuted)}
                onPress={() => chooseScheme(scheme)}
              />
            ))}
          </View>
          <SettingRow title={t('跟随系统设置')} isOn={followsSystem} onToggle={setFollowsSystem} />
        </SettingGroup>
      </ScrollView>
    </View>
  );
}
