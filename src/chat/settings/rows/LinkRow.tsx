import { router, type Href } from 'expo-router';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { Arrow, ChatSettingIcon, type ChatSettingIconName } from '@/ui/icons';
import { SettingRow } from '@/ui/kit';
import { useCheckRouteExists } from '../../composer/actions/useCheckRouteExists';
import { getRoleAndTemplateAnalyticsProperties } from '../settingsTracking';

export interface LinkRowProps {
  contact: Contact;
  icon: ChatSettingIconName;
  /** The translation key of the title. */
  title: string;
  pathname: string;
  /** The route parameters of the opened screen. By default, only the chat's id. */
  params?: Record<string, string | undefined>;
  /** The name of the row in analytics events. */
  event: string;
  /** Whether to leave the role's data out of the analytics event. */
  isAnonymous?: boolean;
  preview?: ReactNode;
  onOpen?: () => void;
}

/** A row that opens the screen `pathname`. Hidden if the app has no screen with this path. */
export function LinkRow({
  contact,
  icon,
  title,
  pathname,
  params = { id: contact.id },
  event,
  isAnonymous,
  preview,
  onOpen,
}: LinkRowProps) {
  const { t } = useTranslation();
  const hasScreen = useCheckRouteExists();
  if (!hasScreen(pathname)) return null;
  return (
    <SettingRow
      // Remove spaces at the start and the end. Some translations begin with a space, because other
      // screens show them after another text.
      title={t(title).trim()}
      icon={<ChatSettingIcon name={icon} />}
      right={preview && <SettingValueWithArrow>{preview}</SettingValueWithArrow>}
      onPress={() => {
        sensorTrack.click('edit_character_click', {
          content_info: { content: event },
          ...(isAnonymous ? {} : getRoleAndTemplateAnalyticsProperties(contact)),
        });
        onOpen?.();
        router.push({ pathname, params } as Href);
      }}
    />
  );
}

export const SettingValueWithArrow = ({ children }: { children: ReactNode }) => (
  <View className="shrink flex-row items-center gap-2">
    <View aria-hidden pointerEvents="none" className="shrink">
      {children}
    </View>
    <Arrow />
  </View>
);
