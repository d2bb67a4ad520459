import { WebView } from 'react-native-webview';
import type { WebPageProps } from './webPageProps';

/** A web page within a screen. */
export const WebPage = ({ address, onLoad, onError }: WebPageProps) => (
  <WebView
    source={{ uri: address }}
    style={{ flex: 1 }}
    onLoad={onLoad}
    onError={onError}
    onHttpError={onError}
  />
);
