import { type SuspenseFallbackProps, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Navbar } from '@/ui/kit/Navbar';
import { ThemedActivityIndicator } from '@/ui/kit/shared/ThemedActivityIndicator';
import { NetworkErrorBanner } from '../messages/NetworkErrorBanner';
import { SCREEN_TITLES } from './screenTitles';

/** Stands in for a screen whose code is on its way, and leads back from it. */
export function LoadingScreen({ route }: SuspenseFallbackProps) {
  const { t } = useTranslation();
  const isTab = route.includes('(tabs)');
  const title = SCREEN_TITLES[route.replace(/^\.\/|\.tsx$/g, '')];
  // The page around the app shows the logo until there is a first screen.
  if (!useRouter().canGoBack() && !isTab) return null;
  return (
    <View className="flex-1 bg-surface">
      <Navbar showBack={!isTab} titleAlign={isTab ? 'left' : undefined} title={title && t(title)} />
      <NetworkErrorBanner />
      <View className="flex-1 items-center justify-center">
        <ThemedActivityIndicator size="large" accessibilityLabel={t('加载中...')} />
      </View>
    </View>
  );
}
