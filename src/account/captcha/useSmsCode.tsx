import { useRef } from 'react';
import { useScreenWork } from '@/ui/kit';
import { sendSmsCode } from '../auth/sendCode';
import { AliyunCaptcha, type CaptchaHandle } from './AliyunCaptcha';
import { CAPTCHA_DEFAULT_CONFIG } from './captchaConfig';

/**
 * A code by SMS: `ask` opens the captcha, which the screen has to show, and sends it after that.
 * `onSent` hears of it while the user is still on the screen.
 */
export function useSmsCode(phone: string, onSent?: () => void) {
  const dialog = useRef<CaptchaHandle>(null);
  const begin = useScreenWork();

  const send = async (solution: string) => {
    const { isHere } = begin();
    const isSent = await sendSmsCode(phone, solution);
    if (isSent && onSent && isHere()) onSent();
    return { captchaResult: isSent, bizResult: isSent };
  };

  const captcha = <AliyunCaptcha ref={dialog} config={CAPTCHA_DEFAULT_CONFIG} onVerify={send} />;
  return { ask: () => dialog.current?.open(), captcha };
}
