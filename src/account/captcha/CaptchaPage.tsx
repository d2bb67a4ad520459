import { useImperativeHandle, useRef } from 'react';
import { WebView } from 'react-native-webview';
import type { CaptchaPageProps } from './captchaPageProps';

/** The captcha's page in a web view of its own. */
export function CaptchaPage({ ref, html, onMessage, onError }: CaptchaPageProps) {
  const view = useRef<WebView>(null);
  useImperativeHandle(ref, () => ({
    answer: ({ captchaResult, bizResult }) =>
      view.current?.injectJavaScript(
        `window.handleVerifyResult({ captchaResult: ${captchaResult}, bizResult: ${bizResult} }); true;`,
      ),
  }));
  return (
    <WebView
      ref={view}
      source={{ html }}
      onMessage={({ nativeEvent }) => onMessage(nativeEvent.data)}
      onError={onError}
      // The system has ended the page's process, and the view would stay empty.
      onContentProcessDidTerminate={onError}
      onRenderProcessGone={onError}
      originWhitelist={['*']}
      mixedContentMode="always"
      javaScriptEnabled
      domStorageEnabled
      scalesPageToFit={false}
      scrollEnabled={false}
      bounces={false}
      showsHorizontalScrollIndicator={false}
      showsVerticalScrollIndicator={false}
      style={{ flex: 1, backgroundColor: 'transparent' }}
    />
  );
}
