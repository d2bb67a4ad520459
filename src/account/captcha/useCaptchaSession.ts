import { useEffect, useEffectEvent, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { CAPTCHA_CLOSE_DELAY } from './captchaConfig';
import { parseCaptchaPageMessage } from './captchaPageMessage';
import type { CaptchaResult } from './captchaPageProps';

export interface CaptchaCallbacks {
  /**
   * Sends the user's solution to the server. `captchaResult` is whether the solution is correct.
   * `bizResult`, by default true, is whether the server has then carried out the protected action,
   * such as sending a code.
   */
  onVerify: (
    captchaVerifyParam: string,
  ) => Promise<{ captchaResult: boolean; bizResult?: boolean }>;
  /** Called when the user closes the captcha, and shortly after a success. */
  onClose: () => void;
  /**
   * Called with whether the protected action, such as sending a code, has succeeded. Not called if
   * the user closes the captcha early, so handle the action's result in `onVerify`.
   */
  onBizResult?: (bizResult: boolean) => void;
  onError?: (error: string) => void;
  onReady?: () => void;
}

/** Sends the solution to the server. Never rejects: an error counts as a wrong solution. */
async function verifySolution(
  solution: string,
  onVerify: CaptchaCallbacks['onVerify'],
): Promise<CaptchaResult> {
  try {
    const { captchaResult, bizResult = true } = await onVerify(solution);
    return { captchaResult, bizResult };
  } catch (error) {
    logger.error('[Captcha] Verify failed:', error);
    return { captchaResult: false, bizResult: false };
  }
}

/** Calls `onClose` when the user has had time to read the captcha's success message. */
function useCloseAfterSuccess(isSuccessful: boolean, onClose: () => void): void {
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (!isSuccessful) return undefined;
    const timer = setTimeout(() => close(), CAPTCHA_CLOSE_DELAY);
    return () => clearTimeout(timer);
  }, [isSuccessful]);
}

/**
 * Handles the messages of the captcha's web page. The component must unmount when the captcha
 * closes, as the content of a modal does. Otherwise, a late response could close the next captcha.
 */
export function useCaptchaSession({
  onVerify,
  onClose,
  onBizResult,
  onError,
  onReady,
}: CaptchaCallbacks) {
  const [error, setError] = useState<string | null>(null);
  const [isSuccessful, setIsSuccessful] = useState(false);
  useCloseAfterSuccess(isSuccessful, onClose);

  const verify = async (solution: string, showResult: (result: CaptchaResult) => void) => {
    const result = await verifySolution(solution, onVerify);
    showResult(result);
    setIsSuccessful(result.captchaResult && result.bizResult);
  };

  const fail = (shownText: string, reportedText = shownText) => {
    setError(shownText);
    logger.error('[Captcha] Error:', reportedText);
    onError?.(reportedText);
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
          fail(message.data);
          break;
      }
    },
    /** Call this if the page itself cannot be loaded. */
    handlePageError: () => fail('WebView 加载失败', 'WebView load failed'),
  };
}
