import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { KeyboardProvider } from 'react-native-keyboard-controller';

/** What a phone's touches and keyboard need around all screens and what shows above them. */
export const PhoneRoots = ({ children }: { children: ReactNode }) => (
  <GestureHandlerRootView style={styles.root}>
    <KeyboardProvider>{children}</KeyboardProvider>
  </GestureHandlerRootView>
);

const styles = StyleSheet.create({ root: { flex: 1 } });
