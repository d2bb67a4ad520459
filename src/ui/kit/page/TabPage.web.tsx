import { useNavigationState, useRoute } from 'expo-router/react-navigation';
import { useLayoutEffect, useRef, type ReactElement } from 'react';
import { View } from 'react-native';

/**
 * A tab in the browser. While it is hidden, neither the keyboard nor screen readers can reach it.
 */
export function TabPage({ children }: { children: ReactElement }) {
  const page = useRef<View>(null);
  const { key } = useRoute();
  // Only checks the tabs. A page that covers all tabs hides them itself.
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
