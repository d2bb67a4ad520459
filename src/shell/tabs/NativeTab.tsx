import { NativeTabs } from 'expo-router/unstable-native-tabs';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { tabBarBadgeAtom, useAtomValue } from '@/core/state';
import {
  newMomentsCountAtom,
  unreadLikeAndCommentCountAtom,
} from '@/moments/notifications/unreadCounts';
import { formatBadgeCount } from '@/ui/kit/shared/formatBadgeCount';
import { rgbToHex, rgbToRgba, useTheme } from '@/ui/theme';
import { TABS, type TabName } from './tabs';

const { Badge, Icon, Label } = NativeTabs.Trigger;

const TAB_ICONS: Record<TabName, { default: number; selected: number }> = {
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

/** The tab navigator on newer versions of iOS, which uses the system's tab bar. */
export function NativeTab() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const unread = useAtomValue(tabBarBadgeAtom);
  const interactions = useAtomValue(unreadLikeAndCommentCountAtom);
  const newMoments = useAtomValue(newMomentsCountAtom);
  const primary = rgbToHex(colors.primary);

  // `NativeTabs.Trigger` finds a badge by the type of its element, so these must be `Badge`
  // elements, and not components that render a `Badge`.
  const renderMomentsBadge = () => {
    if (interactions > 0) return <Badge>{formatBadgeCount(interactions)}</Badge>;
    // A badge that shows no number is a dot.
    return newMoments > 0 ? <Badge /> : null;
  };
  const badges: Partial<Record<TabName, ReactNode>> = {
    // For large numbers, `unread` is already a string such as "99+".
    index: unread ? <Badge>{String(unread)}</Badge> : null,
    moments: renderMomentsBadge(),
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
          <Icon src={TAB_ICONS[name]} renderingMode="template" />
          {badges[name]}
        </NativeTabs.Trigger>
      ))}
    </NativeTabs>
  );
}
