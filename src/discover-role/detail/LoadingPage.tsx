import { useTranslation } from 'react-i18next';
import { StatusBar, View } from 'react-native';
import { ErrorState, Navbar, ThemedActivityIndicator, ThemedText } from '@/ui/kit';

/**
 * Shown while a role is loading. The previous screen, which is shown while the page's code loads,
 * is also dark with a spinner. The text must not move the spinner away from its position on that
 * screen.
 */
export function LoadingPage({ text }: { text?: string }) {
  return (
    <View className="flex-1 bg-black">
      <StatusBar barStyle="light-content" />
      <Navbar transparent backIconColor="#ffffff" />
      <View className="flex-1 items-center justify-center">
        <View className="items-center">
          <ThemedActivityIndicator size="large" />
          {text ? (
            <ThemedText className="absolute top-full w-60 pt-3 text-center text-white/80">
              {text}
            </ThemedText>
          ) : null}
        </View>
      </View>
    </View>
  );
}

export function RoleNotFoundPage({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <View className="flex-1 bg-background">
      <Navbar />
      <ErrorState title={t('暂无数据，请稍后重试')} onRetry={onRetry} />
    </View>
  );
}
