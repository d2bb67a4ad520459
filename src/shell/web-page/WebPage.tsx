import { useState } from 'react';
import { WebView } from 'react-native-webview';
import type { WebPageProps } from './webPageProps';

/** If the page's process ends sooner than this, it would probably end again after a reload. */
const MIN_LIFETIME_MS = 10_000;

/** Shows a web page within a screen. */
export function WebPage({ address, onLoad, onError }: WebPageProps) {
  const [startedAt, setStartedAt] = useState(Date.now);
  /**
   * Reloads the page after the system has ended its process to free memory. The view is blank then.
   */
  const reload = () => {
    const now = Date.now();
    if (now - startedAt < MIN_LIFETIME_MS) onError();
    else setStartedAt(now);
  };
  return (
    <WebView
      key={startedAt}
      source={{ uri: address }}
      style={{ flex: 1 }}
      // Otherwise Android ignores links that open a new window. They now open in this view.
      setSupportMultipleWindows={false}
      onLoad={onLoad}
      onError={onError}
      onHttpError={onError}
      onContentProcessDidTerminate={reload}
      onRenderProcessGone={reload}
    />
  );
}
