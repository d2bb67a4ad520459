import { logger } from '@/core/diagnostics';

/** A message that the captcha's page sends to the app. */
export type CaptchaPageMessage =
  | { type: 'log'; data: string }
  /** The captcha has started. */
  | { type: 'ready'; data: null }
  /**
   * The user has solved the captcha, for example by moving a slider. `data` is the solution, which
   * the app must send to the server.
   */
  | { type: 'verify'; data: string }
  /**
   * The captcha has shown a result. `data` is whether the action that the captcha protects, such as
   * sending a code by SMS, has succeeded.
   */
  | { type: 'bizResult'; data: boolean }
  /** The captcha cannot be used. `data` is the reason. */
  | { type: 'error'; data: string };

/** Returns undefined if the text is not JSON. */
export function parseCaptchaPageMessage(text: string): CaptchaPageMessage | undefined {
  try {
    // The cast is safe, because only `CAPTCHA_PAGE_SCRIPT` sends messages.
    return JSON.parse(text) as CaptchaPageMessage;
  } catch (error) {
    logger.error('Captcha message parse error:', error);
    return undefined;
  }
}
