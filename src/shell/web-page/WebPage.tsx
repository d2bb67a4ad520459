import { useState } from 'react';
import { WebView } from 'react-native-webview';
import type { WebPageProps } from './webPageProps';

/**
 * The minimum lifetime of the page's process, in milliseconds. If the process ends sooner, show an
 * error instead of reloading the page, because the process would probably end again.
 */
const MIN_TIME_BETWEEN_CRASH_RELOADS_MS = 10_000;

export function WebPage({ url, onLoad, onError }: WebPageProps) {
  const [startedAt, setStartedAt] = useState(Date.now);
  /**
   * Reloads the page after the system has ended its process to free memory. Otherwise the view
   * would stay blank.
   */
  const reload = () => {
    const now = Date.now();
    if (now - startedAt < MIN_TIME_BETWEEN_CRASH_RELOADS_MS) onError();
    else setStartedAt(now);
  };
  return (
    <WebView
      key={startedAt}
      source={{ uri: url }}
      style={{ flex: 1 }}
      // Open links for new windows in this view. By default, Android ignores such links.
      setSupportMultipleWindows={false}
      onLoad={onLoad}
      onError={onError}
      onHttpError={onError}
      onContentProcessDidTerminate={reload}
      onRenderProcessGone={reload}
    />
  );
}
