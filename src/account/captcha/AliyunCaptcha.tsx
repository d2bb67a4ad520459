import { useImperativeHandle, useMemo, useState, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard, Pressable, StyleSheet, Text, View } from 'react-native';
import { OverlayModal, Toaster } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { buildCaptchaHtml } from './buildCaptchaHtml';
import type { CaptchaConfig } from './captchaConfig';
import { CaptchaErrorView } from './CaptchaErrorView';
import { CaptchaPage } from './CaptchaPage';
import { createCaptchaStyles } from './createCaptchaStyles';
import { useCaptchaSession, type CaptchaCallbacks } from './useCaptchaSession';

function useCaptchaHtml(config: CaptchaConfig): string {
  const { colors, colorScheme } = useTheme();
  const { prefix, sceneId, region = 'cn', language = 'cn' } = config;
  const { slideWidth = 320, slideHeight = 40 } = config;
  // The captcha's default grey would be unreadable on a dark background.
  const titleColor = colorScheme === 'dark' ? rgbToHex(colors.text) : undefined;
  return useMemo(
    () =>
      buildCaptchaHtml({ region, prefix, sceneId, slideWidth, slideHeight, language }, titleColor),
    [region, prefix, sceneId, slideWidth, slideHeight, language, titleColor],
  );
}

interface CaptchaCardProps extends CaptchaCallbacks {
  config: CaptchaConfig;
}

function CaptchaCard({ config, ...callbacks }: CaptchaCardProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const styles = useMemo(() => createCaptchaStyles(colors), [colors]);
  const html = useCaptchaHtml(config);
  const { error, retry, handleMessage, handlePageError } = useCaptchaSession(callbacks);
  const { onClose } = callbacks;

  return (
    <View style={styles.overlay}>
      <Pressable
        accessible={false}
        tabIndex={-1}
        style={StyleSheet.absoluteFill}
        onPress={onClose}
      />
      <View style={styles.card}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('关闭')}
          hitSlop={6}
          style={styles.closeButton}
          onPress={onClose}
        >
          <Text
            allowFontScaling={false}
            className="text-text-muted [font-size:16px] [line-height:20px]"
          >
            ✕
          </Text>
        </Pressable>
        {error === null ? (
          <CaptchaPage html={html} onMessage={handleMessage} onError={handlePageError} />
        ) : (
          <CaptchaErrorView error={error} onRetry={retry} />
        )}
      </View>
    </View>
  );
}

export interface CaptchaHandle {
  open(): void;
  close(): void;
}

interface AliyunCaptchaProps extends Omit<CaptchaCardProps, 'onClose'> {
  ref: Ref<CaptchaHandle>;
  onClose?: () => void;
}

/**
 * A captcha in a modal. Its text is only in Chinese, because the captcha is only needed for SMS
 * codes to phone numbers in mainland China.
 */
export function AliyunCaptcha({ ref, onClose, ...card }: AliyunCaptchaProps) {
  const [isOpen, setIsOpen] = useState(false);
  const open = () => {
    Keyboard.dismiss();
    setIsOpen(true);
  };
  const close = () => {
    setIsOpen(false);
    onClose?.();
  };
  useImperativeHandle(ref, () => ({ open, close }));

  return (
    <OverlayModal visible={isOpen} aria-label="安全验证" onRequestClose={close}>
      {/* The modal mounts its content anew each time it opens, and so begins with a new captcha. */}
      <CaptchaCard {...card} onClose={close} />
      {/* The modal covers the app's normal toasts, so show errors here. */}
      <Toaster />
    </OverlayModal>
  );
}
