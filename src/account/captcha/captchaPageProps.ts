import type { Ref } from 'react';

/** What the service hears about the solution that it gave. */
export interface CaptchaAnswer {
  captchaResult: boolean;
  bizResult: boolean;
}

export interface CaptchaPageHandle {
  answer(result: CaptchaAnswer): void;
}

export interface CaptchaPageProps {
  ref: Ref<CaptchaPageHandle>;
  html: string;
  onMessage: (text: string) => void;
  onError: () => void;
}
