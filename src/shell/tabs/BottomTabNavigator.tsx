import { BottomTabBar, Tabs } from 'expo-router/js-tabs';
import type { ComponentType } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isAndroid } from '@/core/app';
import { isWeb } from '@/platform/device';
import { Chat, ChatActive } from '@/ui/icons/tabs/Chat';
import { Find, FindActive } from '@/ui/icons/tabs/Find';
import { Me, MeActive } from '@/ui/icons/tabs/Me';
import { Person2, Person2Active } from '@/ui/icons/tabs/Person2';
import { HiddenAppTabFocusBlockerOnWeb } from '@/ui/kit/page/HiddenAppTabFocusBlockerOnWeb';
import { rgbToHex, rgbToRgba, useTheme } from '@/ui/theme';
import { MessagesBadge } from './MessagesBadge';
import { MomentsBadge } from './MomentsBadge';
import { TABS, type TabName } from './tabs';

interface TabIcons {
  Icon: ComponentType;
  ActiveIcon: ComponentType;
  Badge?: ComponentType;
}

const TAB_ICONS: Record<TabName, TabIcons> = {
  index: { Icon: Chat, ActiveIcon: ChatActive, Badge: MessagesBadge },
  'discover-role': { Icon: Person2, ActiveIcon: Person2Active },
  moments: { Icon: Find, ActiveIcon: FindActive, Badge: MomentsBadge },
  me: { Icon: Me, ActiveIcon: MeActive },
};

const TAB_BAR_HEIGHT = 56;

/** The tab bar that the app draws itself. Newer iPhones show `NativeTab` instead. */
export function BottomTabNavigator() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { bottom } = useSafeAreaInsets();

  return (
    <Tabs
      screenLayout={({ children }) => (
        <HiddenAppTabFocusBlockerOnWeb>{children}</HiddenAppTabFocusBlockerOnWeb>
      )}
      tabBar={(bar) => (
        <View role="navigation">
          <BottomTabBar {...bar} />
        </View>
      )}
      screenOptions={{
        headerShown: false,
        tabBarActiveTintColor: rgbToHex(colors.primary),
        tabBarInactiveTintColor: rgbToRgba(colors.text, 0.7),
        tabBarHideOnKeyboard: isAndroid,
        // Replace the navigator's font with the system font. On the web, `undefined` would keep the
        // navigator's font.
        tabBarLabelStyle: { fontFamily: isWeb ? 'System' : undefined },
        tabBarStyle: {
          height: TAB_BAR_HEIGHT + bottom,
          backgroundColor: rgbToHex(colors.surface),
          borderTopColor: rgbToHex(colors.border),
        },
      }}
    >
      {TABS.map(({ name, title }) => {
        const { Icon, ActiveIcon, Badge } = TAB_ICONS[name];
        return (
          <Tabs.Screen
            key={name}
            name={name}
            options={{
              title: t(title),
              tabBarIcon: ({ focused }) => (
                // The bar renders the icons for the active and the inactive state on top of each
                // other. Hide one of them from screen readers.
                <View aria-hidden={focused}>
                  {focused ? <ActiveIcon /> : <Icon />}
                  {Badge ? <Badge /> : null}
                </View>
              ),
            }}
          />
        );
      })}
    </Tabs>
  );
}
