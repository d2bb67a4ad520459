import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AppState, Linking, Text, View } from 'react-native';
import { isWeb } from '@/platform/device';
import { isConnected, subscribeNetwork } from '@/platform/network';

/** Interruptions of the connection that are shorter than this are not shown. */
const CHECK_DELAY_MS = 500;

/** Whether the device has had no network for a moment. Only checks while the app is in front. */
function useIsOffline(): boolean {
  const [isOffline, setIsOffline] = useState(false);

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    /** Identifies the latest check. The results of earlier ones are stale. */
    let latestCheck = 0;
    const cancelCheck = () => {
      latestCheck += 1;
      clearTimeout(timer);
    };
    const scheduleCheck = () => {
      cancelCheck();
      const thisCheck = latestCheck;
      timer = setTimeout(async () => {
        const connected = await isConnected();
        if (thisCheck === latestCheck) setIsOffline(!connected);
      }, CHECK_DELAY_MS);
    };

    scheduleCheck();
    const unsubscribe = subscribeNetwork((connected) => {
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
 * Shows above the list that the device is offline. On phones, it links to the system's settings.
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
