/*
 * Shows the captcha's HTML in a native web view and carries messages both ways. Text from the page
 * goes to `onMessage` together with `showResult`, with which the caller later answers a solution.
 */
import { useRef } from 'react';
import { WebView } from 'react-native-webview';
import type { CaptchaPageProps, CaptchaResult } from './captchaPageProps';

export function CaptchaPage({ html, onMessage, onError }: CaptchaPageProps) {
  const view = useRef<WebView>(null);
  // Runs a call to `handleVerifyResult` in the page, which resolves the promise that the captcha
  // waits on. Does nothing after unmounting, when the ref is null.
  const showResult = ({ captchaResult, bizResult }: CaptchaResult) =>
    view.current?.injectJavaScript(
      `window.handleVerifyResult({ captchaResult: ${captchaResult}, bizResult: ${bizResult} }); true;`,
    );
  return (
    <WebView
      ref={view}
      source={{ html }}
      onMessage={({ nativeEvent }) => onMessage(nativeEvent.data, showResult)}
      onError={onError}
      // The system has ended the web view's process, which leaves the view empty. Report this as an
      // error.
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
