import { useIsFocused } from 'expo-router';
import { useLayoutEffect, useRef, type ReactElement } from 'react';
import { View } from 'react-native';

/** A tab of the browser. While another one is shown, neither keyboard nor screen reader gets in. */
export function TabPage({ children }: { children: ReactElement }) {
  const page = useRef<View>(null);
  const isShown = useIsFocused();
  useLayoutEffect(() => {
    (page.current as unknown as HTMLElement).inert = !isShown;
  }, [isShown]);
  return (
    <View ref={page} role="main" style={{ flex: 1 }}>
      {children}
    </View>
  );
}
