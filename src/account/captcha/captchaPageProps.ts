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
  /** Called with each message from the page. `showResult` makes the page show a result. */
  onMessage: (text: string, showResult: (result: CaptchaResult) => void) => void;
  onError: () => void;
}
