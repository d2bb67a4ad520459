import { useTranslation } from 'react-i18next';
import { StatusBar, View } from 'react-native';
import { ErrorState, Navbar, ThemedActivityIndicator, ThemedText } from '@/ui/kit';

interface RoleNotLoadedPageProps {
  /** If false, the role does not exist, or could not be loaded. */
  isLoading: boolean;
  isFromWeb: boolean;
  onRetry: () => void;
}

/** The page that is shown while a role is loading, or if it is unavailable. */
export function RoleNotLoadedPage({ isLoading, isFromWeb, onRetry }: RoleNotLoadedPageProps) {
  const { t } = useTranslation();
  if (isLoading) return <RoleLoadingPage text={t('加载中...')} />;
  // If a link on a website has opened the page, `useWebLinkVisit` is about to open another page. So
  // show the loading page until then, not an error.
  return isFromWeb ? <RoleLoadingPage /> : <RoleUnavailablePage onRetry={onRetry} />;
}

/**
 * The text has an absolute position, so that it does not move the spinner. The screen before this
 * page shows its spinner in the same place.
 */
function RoleLoadingPage({ text }: { text?: string }) {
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

function RoleUnavailablePage({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <View className="flex-1 bg-background">
      <Navbar />
      <ErrorState title={t('暂无数据，请稍后重试')} onRetry={onRetry} />
    </View>
  );
}
