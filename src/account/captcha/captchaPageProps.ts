/**
 * The result of a captcha. `captchaResult` is whether the user's solution was correct, and
 * `bizResult` is whether the action that the captcha protects has succeeded. The captcha service
 * defines the names.
 */
export interface CaptchaResult {
  captchaResult: boolean;
  bizResult: boolean;
}

export interface CaptchaPageProps {
  html: string;
  /** Called with each message of the page. `showResult` shows a result on the same page. */
  onMessage: (text: string, showResult: (result: CaptchaResult) => void) => void;
  onError: () => void;
}
