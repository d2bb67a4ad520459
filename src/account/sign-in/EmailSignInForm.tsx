import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Button } from '@/ui/kit/Button';
import { ThemedInput } from '@/ui/kit/ThemedInput';
import { ThemedText } from '@/ui/kit/ThemedText';
import { ProceedButton } from './ProceedButton';
import { useEmailCodeRequest } from './useEmailCodeRequest';
import { useIsTakingLong } from './useIsTakingLong';

const MAX_EMAIL_LENGTH = 254;

/**
 * The first step of e-mail sign-in: the user enters an address, and the server sends a code to this
 * address.
 */
export function EmailSignInForm() {
  const { t } = useTranslation();
  const { address, setAddress, hasCode, secondsLeft, canSend, isSending, send, openCodeEntry } =
    useEmailCodeRequest();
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
            onPress={openCodeEntry}
          />
        ) : null}
      </View>
    </View>
  );
}
