import type { Ref } from 'react';

/**
 * The result of a captcha. `captchaResult` is whether the user's solution was correct, and
 * `bizResult` is whether the action that the captcha protects has succeeded. The captcha service
 * defines the names.
 */
export interface CaptchaResult {
  captchaResult: boolean;
  bizResult: boolean;
}

export interface CaptchaPageHandle {
  showResult(result: CaptchaResult): void;
}

export interface CaptchaPageProps {
  ref: Ref<CaptchaPageHandle>;
  html: string;
  onMessage: (text: string) => void;
  onError: () => void;
}
