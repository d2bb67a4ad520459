import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { Button } from '@/ui/kit/Button';
import { useScreenTaskStarter } from '@/ui/kit/navigation/useScreenTaskStarter';
import { ThemedInput } from '@/ui/kit/ThemedInput';
import { ThemedText } from '@/ui/kit/ThemedText';
import { useEmailWithValidCode } from '../auth/codeEmail';
import { normalizeEmail, sendEmailCode } from '../auth/sendCode';
import { cancelSignIn } from '../auth/signInAttempt';
import { ProceedButton } from './ProceedButton';
import { useIsTakingLong } from './useIsTakingLong';
import { useSecondsUntilResend } from './useSecondsUntilResend';

const MAX_EMAIL_LENGTH = 254;

const showCodeEntryScreen = (address: string): void => {
  const email = normalizeEmail(address);
  router.push({ pathname: '/setting/verify-code', params: { email, type: 'login' } });
};

/**
 * Sends codes to the e-mail address that the user is typing. `codeEmail` is the address to which
 * the last code was sent, or empty.
 */
function useEmailCodeRequest(address: string, codeEmail: string) {
  const countdown = useSecondsUntilResend();
  const [isSending, setIsSending] = useState(false);
  const beginWork = useScreenTaskStarter();
  const hasCode = codeEmail !== '' && normalizeEmail(address) === codeEmail;
  // The countdown applies only to the address to which a code was sent. If users correct a typo in
  // the address, they can request a code immediately.
  const secondsLeft = hasCode ? countdown : 0;
  const canSend = secondsLeft === 0 && address.trim() !== '';

  const send = async () => {
    if (!canSend || isSending) return;
    sensorTrack.click('account_login_click', { content_info: { content: 'email' } });
    // The user has chosen to sign in by e-mail, so cancel a running sign-in with Google or Apple.
    cancelSignIn();
    setIsSending(true);
    const { isStillCurrent } = beginWork();
    try {
      const isSent = await sendEmailCode(address);
      // If the user has left the screen, do not open the code entry. The user can open it later
      // with a button below the address.
      if (isSent && isStillCurrent()) showCodeEntryScreen(address);
    } finally {
      setIsSending(false);
    }
  };

  return {
    /** Whether a code that was sent to this address is still valid. */
    hasCode,
    /** The number of seconds until another code can be sent to this address, or 0. */
    secondsLeft,
    canSend,
    isSending,
    send,
  };
}

/** A form that sends a sign-in code to an e-mail address. */
export function EmailSignInForm() {
  const { t } = useTranslation();
  const codeEmail = useEmailWithValidCode();
  const [address, setAddress] = useState(codeEmail);
  const { hasCode, secondsLeft, canSend, isSending, send } = useEmailCodeRequest(
    address,
    codeEmail,
  );
  const isSlow = useIsTakingLong(isSending);

  return (
    <View className="w-full gap-4">
      <ThemedInput
        accessibilityLabel={t('邮箱')}
        placeholder={t('请输入邮箱')}
        value={address}
        onChangeText={setAddress}
        onSubmitEditing={send}
        blurOnSubmit={false}
        keyboardType="email-address"
        textContentType="emailAddress"
        autoComplete="email"
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        maxLength={MAX_EMAIL_LENGTH}
        returnKeyType="send"
        className="h-14 rounded-full border border-text/10 bg-surface px-6 focus:border-primary"
      />
      <ProceedButton
        disabled={!canSend}
        isBusy={isSending}
        onPress={send}
        text={secondsLeft > 0 ? t('重新获取({{count}}s)', { count: secondsLeft }) : t('获取验证码')}
      />
      <View className="min-h-11 items-center">
        <ThemedText type="md" className="text-center text-text/70" aria-live="polite">
          {isSlow ? t('服务器响应较慢，请稍候...') : ''}
        </ThemedText>
        {hasCode && !isSending ? (
          <Button
            className="min-h-11 px-4"
            text={t('填写验证码')}
            textClassName="text-[15px] text-text underline"
            onPress={() => showCodeEntryScreen(address)}
          />
        ) : null}
      </View>
    </View>
  );
}
