import {
  AppleAuthenticationButton,
  AppleAuthenticationButtonStyle,
  AppleAuthenticationButtonType,
} from 'expo-apple-authentication';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { ThemedActivityIndicator } from '@/ui/kit/shared/ThemedActivityIndicator';
import { useTheme } from '@/ui/theme';
import type { AppleSignInButtonProps } from './appleButtonProps';
import { LastUsedBadge } from './SignInProviderButton';

/** The same height as the sign-in buttons for other providers. */
const BUTTON_HEIGHT = 56;

/**
 * Apple's own sign-in button, which the App Store requires. The system provides its design and
 * translation.
 */
export function IosOnlyAppleSignInButton({
  disabled,
  isBusy,
  isLastUsed,
  onPress,
}: AppleSignInButtonProps) {
  const { colorScheme } = useTheme();
  const { BLACK, WHITE } = AppleAuthenticationButtonStyle;
  return (
    <View aria-busy={isBusy} className={disabled ? 'pointer-events-none' : undefined}>
      <View className={cn(disabled && 'opacity-50')}>
        <AppleAuthenticationButton
          buttonType={AppleAuthenticationButtonType.SIGN_IN}
          buttonStyle={colorScheme === 'dark' ? WHITE : BLACK}
          cornerRadius={BUTTON_HEIGHT / 2}
          style={{ width: '100%', height: BUTTON_HEIGHT }}
          onPress={onPress}
        />
      </View>
      {isBusy ? (
        <View className="absolute inset-0 items-center justify-center">
          <ThemedActivityIndicator />
        </View>
      ) : null}
      {isLastUsed ? <LastUsedBadge /> : null}
    </View>
  );
}
