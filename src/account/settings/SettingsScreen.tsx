import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { chatGlassEffectEnabledAtom, useAtom } from '@/core/state';
import { isChatGlassEffectAvailable } from '@/platform/device/chatGlassEffect';
import { Navbar, openWebView, SettingGroup, SettingRow, type LegalPage } from '@/ui/kit';
import { SupportInfo } from './SupportInfo';
import { LinkRow } from './LinkRow';
import { LogoutModal } from './LogoutModal';

/** Opens a legal page. Analytics events identify these pages by their titles. */
function openLegalPage(page: LegalPage, title: string): void {
  sensorTrack.pageView({ page_info: { title, type: 'Agreement' } });
  openWebView(page);
}

function GlassEffectRow() {
  const { t } = useTranslation();
  const [isOn, setIsOn] = useAtom(chatGlassEffectEnabledAtom);
  return (
    <SettingRow
      title={t('聊天玻璃效果')}
      note={t('使用新版玻璃聊天界面')}
      isOn={isOn}
      onToggle={setIsOn}
    />
  );
}

export function SettingsScreen() {
  const { t } = useTranslation();
  const [isLogoutOpen, setIsLogoutOpen] = useState(false);

  return (
    <View className="flex-1 bg-background">
      <Navbar transparent title={t('更多')} />
      <ScrollView contentContainerClassName="gap-3 px-4 pb-8 pt-3">
        <SettingGroup>
          <LinkRow title={t('多语言')} analyticsName="settings_language" to="/more/language" />
          <LinkRow
            title={t('深色模式')}
            analyticsName="settings_dark_mode"
            to="/setting/dark-mode"
          />
          {isChatGlassEffectAvailable() ? <GlassEffectRow /> : null}
          <LinkRow
            title={t('隐私协议')}
            analyticsName="隐私协议"
            onPress={() => openLegalPage('privacy', '隐私协议')}
          />
          <LinkRow
            title={t('用户协议')}
            analyticsName="用户协议"
            onPress={() => openLegalPage('agreement', '用户协议')}
          />
        </SettingGroup>
        <SettingGroup>
          <LinkRow
            title={t('退出登录')}
            analyticsName="logout_click"
            onPress={() => setIsLogoutOpen(true)}
          />
          <LinkRow title={t('其他')} analyticsName="settings_more" to="/setting/more" />
        </SettingGroup>
        <SupportInfo />
      </ScrollView>
      <LogoutModal show={isLogoutOpen} onClose={() => setIsLogoutOpen(false)} />
    </View>
  );
}
