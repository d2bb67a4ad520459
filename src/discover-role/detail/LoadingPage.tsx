import { useTranslation } from 'react-i18next';
import { StatusBar, View } from 'react-native';
import { ErrorState, Navbar, ThemedActivityIndicator, ThemedText } from '@/ui/kit';

/**
 * Shown while a role is loading. It looks like the screen that is shown before, while the page's
 * code loads: dark, with a spinner at the same position, which the text must not move.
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

export function NoRolePage({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <View className="flex-1 bg-background">
      <Navbar />
      <ErrorState title={t('暂无数据，请稍后重试')} onRetry={onRetry} />
    </View>
  );
}
