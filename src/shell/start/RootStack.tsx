import { Stack } from 'expo-router';
import { View } from 'react-native';
import { isAppOpenInOtherBrowserTabAtom, useAtomValue } from '@/core/state';
import { BrowserPageTransition } from '@/ui/kit/page/BrowserPageTransition';
import { MAX_APP_WIDTH } from '@/ui/kit/useAppWidth';
import { CoveredPageClickBlocker } from './CoveredPageClickBlocker';

/**
 * Sets the attribute `data-page-stack`, by which browsers find the pages to animate. Typed as
 * `object`, because React Native's types do not contain `dataSet`.
 */
const PAGE_STACK_ATTRIBUTE: object = { dataSet: { pageStack: '' } };

/**
 * The navigator with all screens. While another browser tab uses the chats, shows an empty page,
 * but keeps the URL, so that the user can later continue on the same screen.
 */
export function RootStack() {
  const isOpenInAnotherTab = useAtomValue(isAppOpenInOtherBrowserTabAtom);
  return (
    <View className="flex-1 bg-text/5">
      <View
        className="w-full flex-1 self-center bg-background web:overflow-clip"
        style={{ maxWidth: MAX_APP_WIDTH }}
        {...PAGE_STACK_ATTRIBUTE}
      >
        <Stack
          screenOptions={{
            headerShown: false,
            gestureEnabled: true,
            // From iOS 26 on, the back gesture works on the whole screen by default. Users who move
            // the finger while holding the voice button would leave the chat.
            fullScreenGestureEnabled: false,
          }}
          screenLayout={({ children, ...page }) =>
            isOpenInAnotherTab ? (
              <></>
            ) : (
              <BrowserPageTransition {...page}>
                <CoveredPageClickBlocker {...page}>{children}</CoveredPageClickBlocker>
              </BrowserPageTransition>
            )
          }
        >
          <Stack.Screen name="(tabs)" options={{ gestureEnabled: false, animation: 'none' }} />
          <Stack.Screen
            name="chat/fullscreenInput"
            options={{ presentation: 'modal', gestureEnabled: false }}
          />
          <Stack.Screen name="chat/memories" options={{ gestureEnabled: false }} />
          <Stack.Screen name="chat/memoryEnhance" options={{ gestureEnabled: false }} />
          <Stack.Screen name="chat/roleEditor" options={{ gestureEnabled: false }} />
          <Stack.Screen name="community/index" options={{ gestureEnabled: false }} />
          <Stack.Screen name="community/profile" options={{ gestureEnabled: false }} />
          <Stack.Screen name="gift-shop/cabinet" options={{ gestureEnabled: false }} />
          <Stack.Screen name="more/preference" options={{ gestureEnabled: false }} />
          <Stack.Screen name="trtc/call" options={{ gestureEnabled: false }} />
          <Stack.Screen
            name="setting/sign-in"
            options={{ gestureEnabled: false, animation: 'none' }}
          />
          <Stack.Screen name="register/username" options={{ gestureEnabled: false }} />
          <Stack.Screen name="register/profile" options={{ gestureEnabled: false }} />
          <Stack.Screen name="register/source" options={{ gestureEnabled: false }} />
          <Stack.Screen name="register/import" options={{ gestureEnabled: false }} />
        </Stack>
      </View>
    </View>
  );
}
