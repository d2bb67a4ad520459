import { useTranslation } from 'react-i18next';
import { StatusBar, View } from 'react-native';
import { ErrorState, Navbar, ThemedActivityIndicator, ThemedText } from '@/ui/kit';

/** `unavailable`: the role does not exist, or could not be loaded. */
export type RolePageStatus = 'loading' | 'unavailable' | 'ready';

/**
 * Shown while a role is loading. The text has an absolute position, so that it does not move the
 * spinner. The screen before this page shows its spinner in the same place.
 */
export function RoleLoadingPage({ text }: { text?: string }) {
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
