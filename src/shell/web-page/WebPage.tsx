import { useState } from 'react';
import { WebView } from 'react-native-webview';
import type { WebPageProps } from './webPageProps';

/** If the page's process ends sooner than this, it would probably end again after a reload. */
const MIN_LIFETIME_MS = 10_000;

/** Shows a web page within a screen. */
export function WebPage({ url, onLoad, onError }: WebPageProps) {
  const [startedAt, setStartedAt] = useState(Date.now);
  /**
   * After the system has ended the page's process to free memory, the view is blank. Reloads the
   * page.
   */
  const reload = () => {
    const now = Date.now();
    if (now - startedAt < MIN_LIFETIME_MS) onError();
    else setStartedAt(now);
  };
  return (
    <WebView
      key={startedAt}
      source={{ uri: url }}
      style={{ flex: 1 }}
      // Lets links that open a new window open in this view. By default, Android ignores them.
      setSupportMultipleWindows={false}
      onLoad={onLoad}
      onError={onError}
      onHttpError={onError}
      onContentProcessDidTerminate={reload}
      onRenderProcessGone={reload}
    />
  );
}
