import { Stack } from 'expo-router';
import { View } from 'react-native';
import { isOpenInAnotherTabAtom, useAtomValue } from '@/core/state';
import { StackPage } from '@/ui/kit/page/StackPage';
import { COLUMN_WIDTH } from '@/ui/kit/useColumnWidth';
import { OnlyInFront } from './OnlyInFront';

/**
 * All screens, in a column where the window is wide. Routes that are not named here hide their
 * header too, and go back by a swipe. While another tab has the chats, no screen works here; the
 * address stays, for when this tab takes over.
 */
export const RootStack = () => <Screens isResting={useAtomValue(isOpenInAnotherTabAtom)} />;

const Screens = ({ isResting }: { isResting: boolean }) => (
  <View className="flex-1 bg-text/5">
    <View
      className="w-full flex-1 self-center bg-background web:overflow-clip"
      style={{ maxWidth: COLUMN_WIDTH }}
    >
      <Stack
        screenOptions={{
          headerShown: false,
          gestureEnabled: true,
          // On newer iPhones a finger that holds to talk would leave the chat.
          fullScreenGestureEnabled: false,
        }}
        screenLayout={({ children, ...page }) =>
          isResting ? (
            <></>
          ) : (
            <StackPage {...page}>
              <OnlyInFront {...page}>{children}</OnlyInFront>
            </StackPage>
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
