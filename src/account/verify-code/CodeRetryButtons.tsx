import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Button, ThemedText } from '@/ui/kit';
import { useIsTakingLong } from '../sign-in/useIsTakingLong';
import { useSecondsUntilResend } from '../sign-in/useSecondsUntilResend';

interface CodeRetryButtonsProps {
  isVerifying: boolean;
  /** Checks the same code again. Undefined if that is not possible. */
  onRetry?: () => void;
  onResend: () => void;
}

/**
 * Two buttons: one checks the same code again, and one requests a new code. A countdown shows when
 * the user can request a new code.
 */
export function CodeRetryButtons({ isVerifying, onRetry, onResend }: CodeRetryButtonsProps) {
  const { t } = useTranslation();
  const secondsLeft = useSecondsUntilResend();
  const isSlow = useIsTakingLong(isVerifying);

  const canResend = !isVerifying && secondsLeft === 0;
  let note: string | undefined;
  if (isVerifying && isSlow) note = t('服务器响应较慢，请稍候...');
  else if (!isVerifying && !canResend) note = t('{{count}} 秒后可重新获取', { count: secondsLeft });

  return (
    <View className="items-center gap-1 pt-3">
      {onRetry ? (
        <Button
          variant="secondary"
          className="min-h-11 self-center px-6"
          text={t('重试')}
          onPress={onRetry}
        />
      ) : null}
      {note ? (
        <ThemedText type="md" className="py-3 text-center text-text/70">
          {note}
        </ThemedText>
      ) : null}
      {canResend ? (
        <Button
          className="min-h-11 px-4"
          text={t('重新获取验证码')}
          textClassName="text-[15px] text-text underline"
          onPress={onResend}
        />
      ) : null}
    </View>
  );
}
