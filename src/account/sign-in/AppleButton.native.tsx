import {
  AppleAuthenticationButton,
  AppleAuthenticationButtonStyle,
  AppleAuthenticationButtonType,
} from 'expo-apple-authentication';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { ThemedActivityIndicator } from '@/ui/kit/shared/ThemedActivityIndicator';
import { useTheme } from '@/ui/theme';
import type { AppleButtonProps } from './appleButtonProps';

/** As high as the buttons beside it. */
const HEIGHT = 56;

/** Apple's own button, which its store asks for. It is drawn by the system, also its words. */
export function AppleButton({ disabled, isBusy, onPress }: AppleButtonProps) {
  const { colorScheme } = useTheme();
  const { BLACK, WHITE } = AppleAuthenticationButtonStyle;
  return (
    <View aria-busy={isBusy} className={disabled ? 'pointer-events-none' : undefined}>
      <View className={cn(disabled && 'opacity-50')}>
        <AppleAuthenticationButton
          buttonType={AppleAuthenticationButtonType.SIGN_IN}
          buttonStyle={colorScheme === 'dark' ? WHITE : BLACK}
          cornerRadius={HEIGHT / 2}
          style={{ width: '100%', height: HEIGHT }}
          onPress={onPress}
        />
      </View>
      {isBusy ? (
        <View className="absolute inset-0 items-center justify-center">
          <ThemedActivityIndicator />
        </View>
      ) : null}
    </View>
  );
}
