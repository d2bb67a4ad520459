import { router } from 'expo-router';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { CopilotStep } from '@/ui/copilot';
import { Avatar, goBackOrToTabs } from '@/ui/kit';
import { useCheckRouteExists } from '../../composer/actions/useCheckRouteExists';
import { DISCOVER_ROLE_PAGE_ROUTE } from '../effects/fromRolePage';
import { ChatGlassHeader } from './ChatGlassHeader';
import { ChatLegacyHeader } from './ChatLegacyHeader';

const goBackToTabs = () => router.dismissTo('/(tabs)');

const SETTINGS_PATH = '/chat/setting';

interface ChatHeaderProps {
  isGlass: boolean;
  /** The name of the screen from which the user has come. */
  from?: string;
  contact?: Contact;
  isTyping: boolean;
  /** The role's status text, which is shown below the name. */
  subtitle?: string;
}

export const ChatHeader = memo(function ChatHeader({
  isGlass,
  from,
  contact,
  isTyping,
  subtitle,
}: ChatHeaderProps) {
  const { t } = useTranslation();
  const hasSettings = useCheckRouteExists()(SETTINGS_PATH);
  const { id = '', name = '' } = contact ?? {};
  const openSettings = () => {
    sensorTrack.click('edit_chat_click', {
      content_info: { content: 'click_from_uright' },
      page_info: { id, title: name, type: 'ROLE' },
    });
    Keyboard.dismiss();
    router.navigate({ pathname: SETTINGS_PATH, params: { id } });
  };

  const headerProps = {
    title: name || t('聊天'),
    isTyping,
    subtitle,
    busy: contact?.isBusy,
    onPressBack: from === DISCOVER_ROLE_PAGE_ROUTE ? goBackToTabs : goBackOrToTabs,
    onPressRight: contact && hasSettings ? openSettings : undefined,
  };
  if (!isGlass) return <ChatLegacyHeader {...headerProps} />;
  return (
    <ChatGlassHeader
      {...headerProps}
      showPresence
      right={
        <CopilotStep type="editContact" borderRadius={40}>
          <Avatar uri={contact?.avatar} name={contact?.name} size={36} />
        </CopilotStep>
      }
      rightAccessibilityLabel={t('设置')}
    />
  );
});
