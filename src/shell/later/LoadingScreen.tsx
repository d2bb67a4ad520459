import { type SuspenseFallbackProps, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Navbar } from '@/ui/kit/Navbar';
import { ThemedActivityIndicator } from '@/ui/kit/shared/ThemedActivityIndicator';
import { NetworkErrorBanner } from '../messages/NetworkErrorBanner';
import { SCREEN_TITLES } from './screenTitles';

/**
 * Shown while the code of a screen is loading. Contains the screen's title and back button, so that
 * the user can already go back.
 */
export function LoadingScreen({ route }: SuspenseFallbackProps) {
  const { t } = useTranslation();
  const isTab = route.includes('(tabs)');
  const title = SCREEN_TITLES[route.replace(/^\.\/|\.tsx$/g, '')];
  // Render nothing before the first screen: the HTML page keeps its logo until then.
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
