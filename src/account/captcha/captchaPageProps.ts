import type { Ref } from 'react';

/**
 * The result that the captcha shows to the user. The captcha service defines the names of the
 * fields.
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
