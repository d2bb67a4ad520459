import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AppState, Linking, Text, View } from 'react-native';
import { isWeb } from '@/platform/device';
import { isConnected, subscribeNetwork } from '@/platform/network';

/** A short gap in the connection is not worth a word. */
const PATIENCE = 500;

function useIsOffline(): boolean {
  const [isOffline, setIsOffline] = useState(false);

  useEffect(() => {
    let check = 0;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const cancel = () => {
      check += 1;
      clearTimeout(timer);
    };
    const checkSoon = () => {
      cancel();
      const ownCheck = check;
      timer = setTimeout(async () => {
        const connected = await isConnected();
        if (ownCheck === check) setIsOffline(!connected);
      }, PATIENCE);
    };

    checkSoon();
    const unsubscribe = subscribeNetwork((connected) => {
      if (!connected) return checkSoon();
      cancel();
      setIsOffline(false);
    });
    const appState = AppState.addEventListener('change', (state) =>
      state === 'active' ? checkSoon() : cancel(),
    );
    return () => {
      cancel();
      unsubscribe();
      appState.remove();
    };
  }, []);

  return isOffline;
}

/** Says above the list that the device is offline, and leads to its settings where it can. */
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
