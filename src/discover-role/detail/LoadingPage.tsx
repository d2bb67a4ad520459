import { useTranslation } from 'react-i18next';
import { StatusBar, View } from 'react-native';
import { ErrorState, Navbar, ThemedActivityIndicator, ThemedText } from '@/ui/kit';

/** `unavailable`: the role does not exist, or could not be loaded. */
export type RolePageStatus = 'loading' | 'unavailable' | 'ready';

/**
 * Shown while a role is loading. Before this page, while its code loads, the app shows another dark
 * screen with a spinner. The spinner must not move between the two screens, so the text below it
 * has an absolute position.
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

/** Shown if the role is deleted or could not be loaded. Has a button to try again. */
export function RoleUnavailablePage({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <View className="flex-1 bg-background">
      <Navbar />
      <ErrorState title={t('暂无数据，请稍后重试')} onRetry={onRetry} />
    </View>
  );
}
