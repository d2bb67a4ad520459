import type { Ref } from 'react';

/** The result that the captcha shows to the user. */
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
