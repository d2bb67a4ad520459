import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Keyboard, View } from 'react-native';
import { buildGroupTrackInfo, sensorTrack } from '@/core/analytics';
import { isIos } from '@/core/app';
import type { ChatGroup } from '@/model';
import { goBackOrToTabs, Navbar } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { ChatGlassHeader } from '../../screen/header/ChatGlassHeader';
import { ChatHeaderTitle } from '../../screen/header/ChatHeaderTitle';
import { SettingsButton, VerticalDotsIcon } from '../../screen/header/SettingsButton';

interface GroupHeaderProps {
  group: ChatGroup;
  isGlass: boolean;
  isTyping: boolean;
}

export function GroupHeader({ group, isGlass, isTyping }: GroupHeaderProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const openSettings = () => {
    sensorTrack.click('edit_chat_click', {
      content_info: { content: 'click_from_uright' },
      group_info: buildGroupTrackInfo(group),
    });
    Keyboard.dismiss();
    router.navigate({ pathname: '/chat/group/setting', params: { id: group.id } });
  };

  if (isGlass) {
    return (
      <ChatGlassHeader
        title={group.name}
        isTyping={isTyping}
        onPressBack={goBackOrToTabs}
        right={<VerticalDotsIcon />}
        rightAccessibilityLabel={t('设置')}
        onPressRight={openSettings}
      />
    );
  }
  return (
    // On iPhones the header is translucent, and the list scrolls below it.
    <View className={isIos ? 'absolute inset-x-0 top-0 z-10' : undefined}>
      <Navbar
        className="px-3"
        backgroundColor={rgbToRgba(colors.surface, isIos ? 0.5 : 1)}
        title={<ChatHeaderTitle title={group.name} isTyping={isTyping} layout="hug" />}
        right={<SettingsButton onPress={openSettings} />}
      />
    </View>
  );
}
