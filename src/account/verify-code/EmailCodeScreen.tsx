import { useTranslation } from 'react-i18next';
import { sendEmailCode } from '../auth/sendCode';
import { useSignIn } from '../auth/useSignIn';
import { CodeEntryScreen } from './CodeEntryScreen';

const EMAIL_CODE_LENGTH = 6;

export function EmailCodeScreen({ email }: { email: string }) {
  const { t } = useTranslation();
  const { emailLogin } = useSignIn();
  return (
    <CodeEntryScreen
      sentTo={t('已发送至 {{email}}', { email })}
      length={EMAIL_CODE_LENGTH}
      verifyCode={(code) => emailLogin(email, code)}
      onResend={() => void sendEmailCode(email)}
    />
  );
}
