import { useTranslation } from 'react-i18next';
import { sendEmailCode } from '../auth/sendCode';
import { useSignIn } from '../auth/useSignIn';
import { CodeScreen } from './CodeScreen';

const EMAIL_CODE_LENGTH = 6;

/** Signs in with the code from an e-mail. */
export function EmailSignInCode({ email }: { email: string }) {
  const { t } = useTranslation();
  const { emailLogin } = useSignIn();
  return (
    <CodeScreen
      sentTo={t('已发送至 {{email}}', { email })}
      length={EMAIL_CODE_LENGTH}
      verifyCode={(code) => emailLogin(email, code)}
      onResend={() => void sendEmailCode(email)}
    />
  );
}
