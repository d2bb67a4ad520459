import { useRef } from 'react';
import { sendSmsCode } from '../auth/sendCode';
import { AliyunCaptcha, type CaptchaHandle } from './AliyunCaptcha';
import { CAPTCHA_DEFAULT_CONFIG } from './captchaConfig';

interface SmsCodeOptions {
  /** Stays on the screen where the code is typed already. */
  isAgain?: boolean;
  /** The code is on its way, and the captcha has closed. */
  onSent?: () => void;
}

/** A code by SMS: `ask` opens the captcha, which the screen has to show, and sends it after that. */
export function useSmsCode(phone: string, { isAgain = false, onSent }: SmsCodeOptions) {
  const dialog = useRef<CaptchaHandle>(null);
  const isSent = useRef(false);

  const ask = () => {
    isSent.current = false;
    dialog.current?.open();
  };

  const captcha = (
    <AliyunCaptcha
      ref={dialog}
      config={CAPTCHA_DEFAULT_CONFIG}
      onVerify={async (solution) => {
        isSent.current = await sendSmsCode(phone, solution, { navigate: !isAgain });
        return { captchaResult: isSent.current, bizResult: isSent.current };
      }}
      onClose={() => {
        if (!isSent.current) return;
        isSent.current = false;
        onSent?.();
      }}
    />
  );
  return { ask, captcha };
}
