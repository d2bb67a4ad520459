import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AppState, Linking, Text, View } from 'react-native';
import { isWeb } from '@/platform/device';
import { isConnected, subscribeToConnectionChanges } from '@/platform/network';

/**
 * The delay between the loss of the network and the warning. Shorter interruptions are not shown.
 */
const OFFLINE_WARNING_DELAY_MS = 500;

/**
 * Returns whether the device is offline. Ignores interruptions that are shorter than
 * `OFFLINE_WARNING_DELAY_MS`. Checks the network only while the app is in the foreground.
 */
function useIsOffline(): boolean {
  const [isOffline, setIsOffline] = useState(false);

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    /** Number of the latest check. The results of earlier checks are ignored. */
    let latestCheck = 0;
    const cancelCheck = () => {
      latestCheck += 1;
      clearTimeout(timer);
    };
    const scheduleCheck = () => {
      cancelCheck();
      // Phones disconnect apps in the background. Do not show a warning when the user returns.
      if (AppState.currentState === 'background') return;
      const thisCheck = latestCheck;
      timer = setTimeout(async () => {
        const connected = await isConnected();
        if (thisCheck === latestCheck) setIsOffline(!connected);
      }, OFFLINE_WARNING_DELAY_MS);
    };

    scheduleCheck();
    const unsubscribe = subscribeToConnectionChanges((connected) => {
      if (connected) {
        cancelCheck();
        setIsOffline(false);
      } else {
        scheduleCheck();
      }
    });
    const appState = AppState.addEventListener('change', (state) => {
      if (state === 'active') scheduleCheck();
      else cancelCheck();
    });
    return () => {
      cancelCheck();
      unsubscribe();
      appState.remove();
    };
  }, []);

  return isOffline;
}

/**
 * A warning above the list while the device is offline. On phones, a press opens the system
 * settings.
 */
export function NetworkErrorBanner() {
  const { t } = useTranslation();
  if (!useIsOffline()) return null;
  return (
    <View role="alert" className="bg-danger px-4 py-2.5">
      <Text className="text-center text-[13px] leading-[18px] text-white">
        {isWeb ? (
          t('网络连接失败，请检查网络设置')
        ) : (
          <>
            {/* In every language, the translation ends where the link follows. */}
            {t('网络连接失败，请检查')}
            <Text
              accessibilityRole="link"
              className="font-bold underline"
              onPress={() => void Linking.openSettings()}
            >
              {` ${t('网络设置')} `}
            </Text>
          </>
        )}
      </Text>
    </View>
  );
}
