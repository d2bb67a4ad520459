import { useNavigationState, useRoute } from 'expo-router/react-navigation';
import { useLayoutEffect, useRef, type ReactElement } from 'react';
import { View } from 'react-native';

/**
 * Contains one tab of the app's tab bar. Hidden tabs stay in the document, so without this
 * component, the keyboard and screen readers could still reach their buttons.
 */
export function HiddenAppTabFocusBlockerOnWeb({ children }: { children: ReactElement }) {
  const page = useRef<View>(null);
  const { key } = useRoute();
  // Whether this tab is selected. It does not matter here whether another page covers the tabs,
  // because the navigator hides covered pages itself.
  const isShown = useNavigationState(({ routes, index }) => routes[index]?.key === key);
  useLayoutEffect(() => {
    (page.current as unknown as HTMLElement).inert = !isShown;
  }, [isShown]);
  return (
    <View ref={page} role="main" style={{ flex: 1 }}>
      {children}
    </View>
  );
}
