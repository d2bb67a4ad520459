import { useRef } from 'react';
import { useScreenTaskStarter } from '@/ui/kit';
import { sendSmsCode } from '../auth/sendCode';
import { AliyunCaptcha, type CaptchaHandle } from './AliyunCaptcha';
import { CAPTCHA_DEFAULT_CONFIG } from './captchaConfig';

/**
 * Returns a function `requestCode`, which shows a captcha and, when the user has solved it, sends a
 * code by SMS. The screen must render `captcha`. `onSent` is only called if the user is still on
 * the screen.
 */
export function useSmsCodeRequest(phone: string, onSent?: () => void) {
  const dialog = useRef<CaptchaHandle>(null);
  const beginWork = useScreenTaskStarter();

  const sendCode = async (solution: string) => {
    const { isStillCurrent } = beginWork();
    const isSent = await sendSmsCode(phone, solution);
    if (isSent && onSent && isStillCurrent()) onSent();
    return { captchaResult: isSent, bizResult: isSent };
  };

  const captcha = (
    <AliyunCaptcha ref={dialog} config={CAPTCHA_DEFAULT_CONFIG} onVerify={sendCode} />
  );
  return { requestCode: () => dialog.current?.open(), captcha };
}
