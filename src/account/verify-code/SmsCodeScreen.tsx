import { useTranslation } from 'react-i18next';
import { useSignIn } from '../auth/useSignIn';
import { useSmsCodeRequest } from '../captcha/useSmsCodeRequest';
import { CodeEntryScreen } from './CodeEntryScreen';
import { CHINA_CALLING_CODE, formatPhoneNumber, SMS_CODE_LENGTH } from './phoneCode';

/** Lets users sign in with a code that was sent to `phone`, a Chinese number without "+86". */
export function SmsCodeScreen({ phone }: { phone: string }) {
  const { t } = useTranslation();
  const { smsLogin } = useSignIn();
  const { requestCode, captcha } = useSmsCodeRequest(phone);
  return (
    <CodeEntryScreen
      sentTo={t('已发送至 +86 {{phone}}', { phone: formatPhoneNumber(phone) })}
      length={SMS_CODE_LENGTH}
      verifyCode={(code) => smsLogin(CHINA_CALLING_CODE, phone, code)}
      onResend={requestCode}
    >
      {captcha}
    </CodeEntryScreen>
  );
}
