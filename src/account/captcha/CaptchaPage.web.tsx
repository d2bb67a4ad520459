import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import type { CaptchaPageProps } from './captchaPageProps';

/**
 * Shows the HTML page of the captcha in a sandboxed iframe, because the page loads a script of the
 * captcha service. That script must not be able to read the session's tokens.
 */
export function CaptchaPage({ ref, html, onMessage }: CaptchaPageProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  useImperativeHandle(ref, () => ({
    // A sandboxed page has no origin, so the target must be "*".
    showResult: (result) => frame.current?.contentWindow?.postMessage(result, '*'),
  }));

  const handleMessage = useEffectEvent(onMessage);
  useEffect(() => {
    const listener = ({ source, data }: MessageEvent) => {
      if (source === frame.current?.contentWindow) handleMessage(String(data));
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
