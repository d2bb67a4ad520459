import { useState } from 'react';
import { WebView } from 'react-native-webview';
import type { WebPageProps } from './webPageProps';

/** A page that ends sooner than this, in milliseconds, would end again and again. */
const SHORT_LIFE = 10_000;

/** A web page within a screen. */
export function WebPage({ address, onLoad, onError }: WebPageProps) {
  const [startedAt, setStartedAt] = useState(Date.now);
  /** The system ends a page's process when it wants its memory, and leaves a white view that is dead. */
  const startAnew = () => {
    const now = Date.now();
    if (now - startedAt < SHORT_LIFE) onError();
    else setStartedAt(now);
  };
  return (
    <WebView
      key={startedAt}
      source={{ uri: address }}
      style={{ flex: 1 }}
      // Android drops a link that asks for a window of its own. Without one it opens here.
      setSupportMultipleWindows={false}
      onLoad={onLoad}
      onError={onError}
      onHttpError={onError}
      onContentProcessDidTerminate={startAnew}
      onRenderProcessGone={startAnew}
    />
  );
}
