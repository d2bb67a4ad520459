import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useFeedbackUrlWithSignInTokens } from '@/core/feedback';
import { useRouteParams } from '@/core/routes';
import {
  BottomSafeAreaView,
  EmptyState,
  ErrorState,
  Navbar,
  ThemedActivityIndicator,
} from '@/ui/kit';
import { ErrorIllustration } from '@/ui/illustrations';
import { BrowserOnlyOpenInNewTabButton } from './BrowserOnlyOpenInNewTabButton';
import { getAllowedUrl } from './getAllowedUrl';
import { WebPage } from './WebPage';

type WebViewParams = { url?: string; title?: string };

/** Shows a web page inside the app, for example the terms of use. */
export function WebViewScreen() {
  const { t } = useTranslation();
  const { url, title = '' } = useRouteParams<WebViewParams>();
  const allowedUrl = getAllowedUrl(url);
  // Adds the user's tokens only to the URL of the feedback page.
  const pageUrl = useFeedbackUrlWithSignInTokens(allowedUrl);
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');

  const renderContent = () => {
    if (!allowedUrl) {
      return <EmptyState pic={<ErrorIllustration />} title={t('打开链接失败')} hideDescription />;
    }
    if (state === 'failed') {
      return <ErrorState title={t('打开链接失败')} onRetry={() => setState('loading')} />;
    }
    return (
      <View className="flex-1">
        {pageUrl ? (
          <WebPage
            url={pageUrl}
            title={title}
            onLoad={() => setState('loaded')}
            onError={() => setState('failed')}
          />
        ) : null}
        {state === 'loading' ? (
          <View className="pointer-events-none absolute inset-0 items-center bg-surface/70 pt-20">
            <ThemedActivityIndicator size="large" variant="muted" />
          </View>
        ) : null}
      </View>
    );
  };

  return (
    <View className="flex-1 bg-surface">
      {/*
       * Do not pass `pageUrl` to this button, because the browser would store the user's tokens in
       * its history.
       */}
      <Navbar
        title={title}
        right={allowedUrl ? <BrowserOnlyOpenInNewTabButton url={allowedUrl} /> : null}
      />
      {renderContent()}
      <BottomSafeAreaView />
    </View>
  );
}
