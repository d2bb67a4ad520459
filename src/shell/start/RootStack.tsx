import { Stack } from 'expo-router';

/** Routes that are not named here hide their header too, and go back by a swipe. */
export const RootStack = () => (
  <Stack screenOptions={{ headerShown: false, gestureEnabled: true }}>
    <Stack.Screen name="(tabs)" options={{ gestureEnabled: false, animation: 'none' }} />
  </Stack>
);
