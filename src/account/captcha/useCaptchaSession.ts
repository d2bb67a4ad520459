import { useEffect, useEffectEvent, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { CAPTCHA_CLOSE_DELAY } from './captchaConfig';
import type { CaptchaResult } from './captchaPageProps';
import type { CaptchaPageMessage } from './captchaPageScripts';

export interface CaptchaCallbacks {
  /**
   * Sends the solution of the captcha to the server. `captchaResult` is whether the solution was
   * correct. `bizResult` is whether the server has then carried out the protected action, such as
   * sending a code by SMS. If omitted, `bizResult` counts as true.
   */
  onVerify: (
    captchaVerifyParam: string,
  ) => Promise<{ captchaResult: boolean; bizResult?: boolean }>;
  /** Called when the user closes the captcha, and shortly after a success. */
  onClose: () => void;
  /**
   * Called when the captcha has shown the result. `bizResult` is whether the protected action has
   * succeeded.
   */
  onBizResult?: (bizResult: boolean) => void;
  onError?: (error: string) => void;
  /** Called when the captcha is visible. */
  onReady?: () => void;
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
 * Handles the messages of the captcha's web page. Mount a new component with this hook each time
 * the captcha opens. Otherwise, a late response to an earlier captcha could close the new captcha.
 */
export function useCaptchaSession({
  onVerify,
  onClose,
  onBizResult,
  onError,
  onReady,
}: CaptchaCallbacks) {
  const [error, setError] = useState<string | null>(null);

  const [isSolved, setIsSolved] = useState(false);
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (!isSolved) return undefined;
    // Wait a moment, so that the user can read the success message.
    const timer = setTimeout(() => close(), CAPTCHA_CLOSE_DELAY);
    return () => clearTimeout(timer);
  }, [isSolved]);

  const verify = async (
    captchaVerifyParam: string,
    showResult: (result: CaptchaResult) => void,
  ): Promise<void> => {
    try {
      const { captchaResult, bizResult = true } = await onVerify(captchaVerifyParam);
      showResult({ captchaResult, bizResult });
      setIsSolved(captchaResult && bizResult);
    } catch (failure) {
      logger.error('[Captcha] Verify failed:', failure);
      showResult({ captchaResult: false, bizResult: false });
    }
  };

  const reportError = (message: string) => {
    logger.error('[Captcha] Error:', message);
    onError?.(message);
  };

  return {
    /** If this is set, show an error message with a button for `retry` instead of the captcha. */
    error,
    retry: () => setError(null),
    /**
     * Handles a message from the captcha's page. If the message contains the user's solution, sends
     * the solution to the server, and calls `showResult` with the result.
     */
    handleMessage(text: string, showResult: (result: CaptchaResult) => void) {
      const message = parseCaptchaPageMessage(text);
      switch (message?.type) {
        case 'log':
          logger.log('[Captcha]', message.data);
          break;
        case 'ready':
          onReady?.();
          break;
        case 'verify':
          void verify(message.data, showResult);
          break;
        case 'bizResult':
          onBizResult?.(message.data);
          break;
        case 'error':
          setError(message.data);
          reportError(message.data);
          break;
      }
    },
    /** Call this if the page itself cannot be loaded. */
    handlePageError() {
      setError('WebView 加载失败');
      reportError('WebView load failed');
    },
  };
}
