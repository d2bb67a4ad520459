import { useNavigationState, useRoute } from 'expo-router/react-navigation';
import { useLayoutEffect, useRef, type ReactElement } from 'react';
import { View } from 'react-native';

/** A tab of the browser. While another one is shown, neither keyboard nor screen reader gets in. */
export function TabPage({ children }: { children: ReactElement }) {
  const page = useRef<View>(null);
  const { key } = useRoute();
  // A page over all the tabs hides them by itself, once it has come.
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
