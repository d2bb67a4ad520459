import { router, type Href } from 'expo-router';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { Arrow, ChatSettingIcon, type ChatSettingIconName } from '@/ui/icons';
import { SettingRow } from '@/ui/kit';
import { useHasScreen } from '../../composer/actions/useHasScreen';
import { originOf } from '../settingEvents';

export interface LinkRowProps {
  contact: Contact;
  icon: ChatSettingIconName;
  /** A translation key. */
  title: string;
  pathname: string;
  /** What the screen is told. Without it, whose chat it is about. */
  params?: Record<string, string | undefined>;
  /** The name of the row in analytics. */
  event: string;
  /** Analytics are not told of which role the settings are. */
  isAnonymous?: boolean;
  /** Shows what is chosen now. */
  sample?: ReactNode;
  onOpen?: () => void;
}

/** A row that leads to a screen. It is there once the app has that screen. */
export function LinkRow({
  contact,
  icon,
  title,
  pathname,
  params = { id: contact.id },
  event,
  isAnonymous,
  sample,
  onOpen,
}: LinkRowProps) {
  const { t } = useTranslation();
  const hasScreen = useHasScreen();
  if (!hasScreen(pathname)) return null;
  return (
    <SettingRow
      // Some titles also end a sentence elsewhere, and begin with a blank.
      title={t(title).trim()}
      icon={<ChatSettingIcon name={icon} />}
      right={sample && <SampleWithArrow>{sample}</SampleWithArrow>}
      onPress={() => {
        sensorTrack.click('edit_character_click', {
          content_info: { content: event },
          ...(isAnonymous ? {} : originOf(contact)),
        });
        onOpen?.();
        router.push({ pathname, params } as Href);
      }}
    />
  );
}

export const SampleWithArrow = ({ children }: { children: ReactNode }) => (
  <View className="shrink flex-row items-center gap-2">
    <View aria-hidden pointerEvents="none" className="shrink">
      {children}
    </View>
    <Arrow />
  </View>
);
