import { useEffect, useEffectEvent, useRef } from 'react';
import type { CaptchaPageProps, CaptchaResult } from './captchaPageProps';

/**
 * Shows the HTML page of the captcha in a sandboxed iframe, because the page loads a script of the
 * captcha service. That script must not be able to read the session's tokens.
 */
export function CaptchaPage({ html, onMessage }: CaptchaPageProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const handleMessage = useEffectEvent(onMessage);
  useEffect(() => {
    const showResult = (result: CaptchaResult) =>
      // A sandboxed page has no origin, so the target must be "*".
      frame.current?.contentWindow?.postMessage(result, '*');
    const listener = ({ source, data }: MessageEvent) => {
      if (source === frame.current?.contentWindow) handleMessage(String(data), showResult);
    };
    window.addEventListener('message', listener);
    return () => window.removeEventListener('message', listener);
  }, []);

  return (
    <iframe
      ref={frame}
      title="安全验证"
      sandbox="allow-scripts"
      srcDoc={html}
      // The captcha's page is light, so use the light colour scheme here as well. If the schemes
      // differ, browsers give the iframe an opaque background.
      style={{ flex: 1, width: '100%', border: 'none', colorScheme: 'light' }}
    />
  );
}
