import { NativeTabs } from 'expo-router/unstable-native-tabs';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { tabBarBadgeAtom, useAtomValue } from '@/core/state';
import {
  interactionUnreadCountAtom,
  newMomentsCountAtom,
} from '@/moments/notifications/unreadCounts';
import { formatCount } from '@/ui/kit/shared/formatCount';
import { rgbToHex, rgbToRgba, useTheme } from '@/ui/theme';
import { TABS, type TabName } from './tabs';

const { Badge, Icon, Label } = NativeTabs.Trigger;

const PICTURES: Record<TabName, { default: number; selected: number }> = {
  index: {
    default: require('../../../assets/tabs/chat.png'),
    selected: require('../../../assets/tabs/chat-active.png'),
  },
  'discover-role': {
    default: require('../../../assets/tabs/role.png'),
    selected: require('../../../assets/tabs/role-active.png'),
  },
  moments: {
    default: require('../../../assets/tabs/moments.png'),
    selected: require('../../../assets/tabs/moments-active.png'),
  },
  me: {
    default: require('../../../assets/tabs/me.png'),
    selected: require('../../../assets/tabs/me-active.png'),
  },
};

/** The four tabs with the system's own bar. */
export function NativeTab() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const unread = useAtomValue(tabBarBadgeAtom);
  const interactions = useAtomValue(interactionUnreadCountAtom);
  const newMoments = useAtomValue(newMomentsCountAtom);
  const primary = rgbToHex(colors.primary);

  const marks: Partial<Record<TabName, ReactNode>> = {
    index: unread ? <Badge>{String(unread)}</Badge> : null,
    // One without a text is a dot.
    moments:
      interactions > 0 ? (
        <Badge>{formatCount(interactions)}</Badge>
      ) : newMoments > 0 ? (
        <Badge />
      ) : null,
  };

  return (
    <NativeTabs
      tintColor={primary}
      badgeBackgroundColor={rgbToHex(colors.danger)}
      labelStyle={{
        default: { color: rgbToRgba(colors.text, 0.7) },
        selected: { color: primary },
      }}
    >
      {TABS.map(({ name, title }) => (
        <NativeTabs.Trigger key={name} name={name} disableAutomaticContentInsets>
          <Label>{t(title)}</Label>
          <Icon src={PICTURES[name]} renderingMode="template" />
          {marks[name]}
        </NativeTabs.Trigger>
      ))}
    </NativeTabs>
  );
}
