import { useImperativeHandle, useMemo, useRef, useState, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard, Pressable, StyleSheet, Text, View } from 'react-native';
import { logger } from '@/core/diagnostics';
import { OverlayModal, Toaster } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { buildCaptchaHtml, type CaptchaMessage } from './buildCaptchaHtml';
import { CAPTCHA_CLOSE_DELAY, type CaptchaConfig } from './captchaConfig';
import { CaptchaErrorView } from './CaptchaErrorView';
import { CaptchaPage } from './CaptchaPage';
import type { CaptchaPageHandle } from './captchaPageProps';
import { createCaptchaStyles } from './createCaptchaStyles';

export interface CaptchaHandle {
  open(): void;
  close(): void;
}

interface AliyunCaptchaProps {
  ref: Ref<CaptchaHandle>;
  config: CaptchaConfig;
  /**
   * Sends the solution of the captcha to the server. `captchaResult` is whether the solution was
   * correct. `bizResult` is whether the action that the captcha protects has succeeded, true by
   * default.
   */
  onVerify: (
    captchaVerifyParam: string,
  ) => Promise<{ captchaResult: boolean; bizResult?: boolean }>;
  onBizResult?: (result: unknown) => void;
  onError?: (error: string) => void;
  onReady?: () => void;
  /**
   * Called when the captcha closes. Called again if the user closes the captcha while a correct
   * solution is being checked.
   */
  onClose?: () => void;
}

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

/** Parses a message from the captcha's page. Returns undefined if the text is not JSON. */
function parseCaptchaMessage(text: string): CaptchaMessage | undefined {
  try {
    // The cast is safe, because `buildCaptchaHtml` builds the page and all of its messages.
    return JSON.parse(text) as CaptchaMessage;
  } catch (error) {
    logger.error('Captcha message parse error:', error);
    return undefined;
  }
}

/** A captcha in a modal, which closes shortly after the captcha is solved. */
export function AliyunCaptcha({
  ref,
  config,
  onVerify,
  onBizResult,
  onError,
  onReady,
  onClose,
}: AliyunCaptchaProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const styles = useMemo(() => createCaptchaStyles(colors), [colors]);
  const html = useCaptchaHtml(config);
  const page = useRef<CaptchaPageHandle>(null);
  const closeTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [isOpen, setIsOpen] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const [reloadCount, setReloadCount] = useState(0);

  const close = () => {
    clearTimeout(closeTimer.current);
    setIsOpen(false);
    onClose?.();
  };
  useImperativeHandle(ref, () => ({
    open: () => {
      // The previous captcha may still have a timer, which would close the new captcha.
      clearTimeout(closeTimer.current);
      Keyboard.dismiss();
      setError(null);
      setIsOpen(true);
    },
    close,
  }));

  const showError = (message: string, reportedMessage = message) => {
    logger.error('[Captcha] Error:', reportedMessage);
    setError(message);
    onError?.(reportedMessage);
  };

  /**
   * Closes the captcha after the user has seen the success message. Calls `close` even if the user
   * has closed the captcha during the check, because `onClose` must still report the success.
   */
  const closeAfterSuccess = () => {
    closeTimer.current = setTimeout(close, CAPTCHA_CLOSE_DELAY);
  };

  const verify = async (captchaVerifyParam: string) => {
    try {
      const { captchaResult, bizResult = true } = await onVerify(captchaVerifyParam);
      page.current?.showResult({ captchaResult, bizResult });
      if (captchaResult && bizResult) closeAfterSuccess();
    } catch (failure) {
      logger.error('[Captcha] Verify failed:', failure);
      page.current?.showResult({ captchaResult: false, bizResult: false });
    }
  };

  const handleMessage = (text: string) => {
    const message = parseCaptchaMessage(text);
    switch (message?.type) {
      case 'log':
        logger.log('[Captcha]', message.data);
        break;
      case 'ready':
        onReady?.();
        break;
      case 'verify':
        void verify(message.data);
        break;
      case 'bizResult':
        onBizResult?.(message.data);
        break;
      case 'error':
        showError(message.data);
        break;
    }
  };

  const retry = () => {
    setError(null);
    setReloadCount((count) => count + 1);
  };

  return (
    <OverlayModal visible={isOpen} aria-label="安全验证" onRequestClose={close}>
      <View style={styles.overlay}>
        <Pressable
          accessible={false}
          tabIndex={-1}
          style={StyleSheet.absoluteFill}
          onPress={close}
        />
        <View style={styles.card}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('关闭')}
            hitSlop={6}
            style={styles.closeButton}
            onPress={close}
          >
            <Text
              allowFontScaling={false}
              className="text-text-muted [font-size:16px] [line-height:20px]"
            >
              ✕
            </Text>
          </Pressable>
          {error === null ? (
            <CaptchaPage
              key={reloadCount}
              ref={page}
              html={html}
              onMessage={handleMessage}
              onError={() => showError('WebView 加载失败', 'WebView load failed')}
            />
          ) : (
            <CaptchaErrorView error={error} onRetry={retry} />
          )}
        </View>
      </View>
      {/* The modal covers the app's normal toasts, so show errors here. */}
      <Toaster />
    </OverlayModal>
  );
}
