import { WebView } from 'react-native-webview';
import type { WebPageProps } from './webPageProps';

/** A web page within a screen. */
export const WebPage = ({ address, onLoad, onError }: WebPageProps) => (
  <WebView
    source={{ uri: address }}
    style={{ flex: 1 }}
    // Android drops a link that asks for a window of its own. Without one it opens here.
    setSupportMultipleWindows={false}
    onLoad={onLoad}
    onError={onError}
    onHttpError={onError}
  />
);
