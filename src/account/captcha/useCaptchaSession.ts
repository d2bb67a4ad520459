import { useEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { logger } from '@/core/diagnostics';
import type { CaptchaPageMessage } from './captchaPageScripts';
import { CAPTCHA_CLOSE_DELAY } from './captchaConfig';
import type { CaptchaResult } from './captchaPageProps';

/**
 * The callbacks of `AliyunCaptcha`, the component that shows a captcha. Only `onVerify` is
 * required.
 */
export interface CaptchaCallbacks {
  /**
   * Sends the solution of the captcha to the server. `captchaResult` is whether the solution was
   * correct. `bizResult` is whether the server has then carried out the protected action. If
   * omitted, `bizResult` counts as true.
   */
  onVerify: (
    captchaVerifyParam: string,
  ) => Promise<{ captchaResult: boolean; bizResult?: boolean }>;
  /**
   * Called with whether the action that the captcha protects, such as sending a code by SMS, has
   * succeeded.
   */
  onBizResult?: (result: unknown) => void;
  onError?: (error: string) => void;
  /** Called when the captcha is visible. */
  onReady?: () => void;
  /**
   * Called when the captcha closes. Can be called twice: if the user closes the captcha while the
   * server checks the solution, the second call reports the success.
   */
  onClose?: () => void;
}

/** Parses a message from the captcha's page. Returns undefined if the text is not JSON. */
function parseCaptchaPageMessage(text: string): CaptchaPageMessage | undefined {
  try {
    // The cast is safe, because `buildCaptchaHtml` builds the page and all of its messages.
    return JSON.parse(text) as CaptchaPageMessage;
  } catch (error) {
    logger.error('Captcha message parse error:', error);
    return undefined;
  }
}

/**
 * Holds the state of a captcha's modal, and handles the messages of the captcha's web page. Calls
 * `showResult` with the result that the page must display.
 */
export function useCaptchaSession(
  { onVerify, onBizResult, onError, onReady, onClose }: CaptchaCallbacks,
  showResult: (result: CaptchaResult) => void,
) {
  const [isOpen, setIsOpen] = useState(false);
  const [error, setError] = useState<string | null>(null);
  /** Closes the captcha some time after a success. */
  const closeTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(closeTimer.current), []);

  const open = () => {
    // The previous captcha may still have a timer, which would close the new captcha.
    clearTimeout(closeTimer.current);
    Keyboard.dismiss();
    setError(null);
    setIsOpen(true);
  };

  const close = () => {
    clearTimeout(closeTimer.current);
    setIsOpen(false);
    onClose?.();
  };

  const reportError = (message: string) => {
    logger.error('[Captcha] Error:', message);
    onError?.(message);
  };

  const verify = async (captchaVerifyParam: string) => {
    try {
      const { captchaResult, bizResult = true } = await onVerify(captchaVerifyParam);
      showResult({ captchaResult, bizResult });
      if (!captchaResult || !bizResult) return;
      // Close the captcha after a delay, so that the user can read the success message. Start the
      // timer even if the user has already closed the captcha, because `close` also reports the
      // success.
      closeTimer.current = setTimeout(close, CAPTCHA_CLOSE_DELAY);
    } catch (failure) {
      logger.error('[Captcha] Verify failed:', failure);
      showResult({ captchaResult: false, bizResult: false });
    }
  };

  const handleMessage = (text: string) => {
    const message = parseCaptchaPageMessage(text);
    switch (message?.type) {
      case 'log':
        logger.log('[Captcha]', message.data);
        break;
      case 'ready':
        onReady?.();
        break;
      case 'verify':
        void verify(message.data);
        break;
      case 'bizResult':
        onBizResult?.(message.data);
        break;
      case 'error':
        setError(message.data);
        reportError(message.data);
        break;
    }
  };

  return {
    isOpen,
    open,
    close,
    /** If this is set, show an error message with a button for `retry` instead of the captcha. */
    error,
    retry: () => setError(null),
    handleMessage,
    /** Call this if the page itself cannot be loaded. */
    handlePageError() {
      setError('WebView 加载失败');
      reportError('WebView load failed');
    },
  };
}
