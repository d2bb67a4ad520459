import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Button, type ButtonProps } from '@/ui/kit/Button';
import { ThemedText } from '@/ui/kit/ThemedText';

interface SignInProviderButtonProps extends Pick<
  ButtonProps,
  'variant' | 'className' | 'disabled'
> {
  text: string;
  logo: ReactNode;
  isBusy: boolean;
  /** Whether the user's last sign-in was with this provider. */
  isLastUsed: boolean;
  onPress: () => void;
}

export function LastUsedBadge() {
  const { t } = useTranslation();
  return (
    <View className="pointer-events-none absolute -top-2.5 right-4 rounded-full bg-surface-inverse px-2 py-1">
      <ThemedText type="sm" className="text-text-inverse">
        {t('上次登录')}
      </ThemedText>
    </View>
  );
}

/** A sign-in button for another service, such as Google. */
export function SignInProviderButton({
  text,
  logo,
  isBusy,
  isLastUsed,
  ...button
}: SignInProviderButtonProps) {
  const { t } = useTranslation();
  return (
    <View>
      <Button
        {...button}
        aria-busy={isBusy}
        slot={<View className={isBusy ? 'opacity-50' : undefined}>{logo}</View>}
        text={isBusy ? t('登录中...') : text}
      />
      {isLastUsed ? <LastUsedBadge /> : null}
    </View>
  );
}
