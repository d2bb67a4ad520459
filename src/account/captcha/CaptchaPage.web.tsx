import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import type { CaptchaPageProps } from './captchaPageProps';

/**
 * The captcha's page in a frame without the app's origin: the service's script comes from outside,
 * and could read the session's tokens otherwise.
 */
export function CaptchaPage({ ref, html, onMessage }: CaptchaPageProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  useImperativeHandle(ref, () => ({
    // A page without an origin can only be named by "*".
    answer: (result) => frame.current?.contentWindow?.postMessage(result, '*'),
  }));

  const hear = useEffectEvent(onMessage);
  useEffect(() => {
    const listener = ({ source, data }: MessageEvent) => {
      if (source === frame.current?.contentWindow) hear(String(data));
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
      // The browser gives the frame a ground of its own where the schemes differ.
      style={{ flex: 1, width: '100%', border: 'none', colorScheme: 'light' }}
    />
  );
}
