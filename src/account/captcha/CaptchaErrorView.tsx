/*
 * Shows a fixed title, the reason passed in `error` and a retry button, keeping no state of its
 * own.
 */
import { useMemo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useTheme } from '@/ui/theme';
import { createCaptchaStyles } from './createCaptchaStyles';

interface CaptchaErrorViewProps {
  error: string;
  /**
   * In `CaptchaCard` this clears the session's error, so a new `CaptchaPage` mounts and loads the
   * captcha again.
   */
  onRetry: () => void;
}

/** Replaces the captcha if it could not be loaded. */
export function CaptchaErrorView({ error, onRetry }: CaptchaErrorViewProps) {
  const { colors } = useTheme();
  const styles = useMemo(() => createCaptchaStyles(colors), [colors]);
  return (
    <View style={styles.errorView} role="alert">
      <Text style={styles.errorTitle}>验证码加载失败</Text>
      <Text style={styles.errorText}>{error}</Text>
      <Pressable accessibilityRole="button" style={styles.retryButton} onPress={onRetry}>
        <Text style={styles.retryLabel}>重试</Text>
      </Pressable>
    </View>
  );
}
