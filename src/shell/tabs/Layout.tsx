import { Redirect } from 'expo-router';
import { BottomTabBar, Tabs } from 'expo-router/js-tabs';
import { useAtomValue } from 'jotai';
import { useState, type ComponentType } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { hasEntered } from '@/account/auth/unfinishedSignIn';
import { isRegisteringAtom } from '@/account/register/registration';
import { isAndroid } from '@/core/app';
import { store, tabBarBadgeAtom } from '@/core/state';
import { isWeb } from '@/platform/device';
import { Chat, ChatActive } from '@/ui/icons/tabs/Chat';
import { Find, FindActive } from '@/ui/icons/tabs/Find';
import { Me, MeActive } from '@/ui/icons/tabs/Me';
import { Person2, Person2Active } from '@/ui/icons/tabs/Person2';
import { TabPage } from '@/ui/kit/page/TabPage';
import { rgbToHex, useTheme } from '@/ui/theme';
import { MomentsBadge } from './MomentsBadge';

interface Tab {
  name: string;
  title: string;
  Icon: ComponentType;
  ActiveIcon: ComponentType;
  /** Stands over the icon's corner. */
  Mark?: ComponentType;
}

const TABS: Tab[] = [
  { name: 'index', title: '消息', Icon: Chat, ActiveIcon: ChatActive },
  { name: 'discover-role', title: '角色广场', Icon: Person2, ActiveIcon: Person2Active },
  { name: 'moments', title: '动态', Icon: Find, ActiveIcon: FindActive, Mark: MomentsBadge },
  { name: 'me', title: '我', Icon: Me, ActiveIcon: MeActive },
];

const BAR_HEIGHT = 56;

/** The four tabs of a signed-in user. */
export function Layout() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const badge = useAtomValue(tabBarBadgeAtom);
  // Read once: a sign-out leaves the tabs by itself.
  const [isSignedIn] = useState(hasEntered);
  const [isRegistering] = useState(() => store.get(isRegisteringAtom));
  if (!isSignedIn) return <Redirect href="/setting/sign-in" />;
  if (isRegistering) return <Redirect href="/register/username" />;

  return (
    <Tabs
      screenLayout={({ children }) => <TabPage>{children}</TabPage>}
      tabBar={(bar) => (
        <View role="navigation">
          <BottomTabBar {...bar} />
        </View>
      )}
      screenOptions={{
        headerShown: false,
        tabBarActiveTintColor: rgbToHex(colors.primary),
        tabBarInactiveTintColor: rgbToHex(colors.textMuted),
        tabBarHideOnKeyboard: isAndroid,
        // The navigator's own choice of a font differs from that of all other texts.
        tabBarLabelStyle: { fontFamily: isWeb ? 'System' : undefined },
        tabBarBadgeStyle: { color: 'white' },
        tabBarStyle: {
          height: BAR_HEIGHT + bottom,
          backgroundColor: rgbToHex(colors.surface),
          borderTopColor: rgbToHex(colors.border),
        },
      }}
    >
      {TABS.map(({ name, title, Icon, ActiveIcon, Mark }) => (
        <Tabs.Screen
          key={name}
          name={name}
          options={{
            title: t(title),
            tabBarIcon: ({ focused }) => (
              // The bar draws both states, one over the other; one of them is read aloud.
              <View aria-hidden={focused}>
                {focused ? <ActiveIcon /> : <Icon />}
                {Mark ? <Mark /> : null}
              </View>
            ),
            tabBarBadge: name === 'index' ? badge : undefined,
          }}
        />
      ))}
    </Tabs>
  );
}
