import { useImperativeHandle, useMemo, useRef, useState, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard, Pressable, StyleSheet, Text, View } from 'react-native';
import { logger } from '@/core/diagnostics';
import { OverlayModal, Toaster } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { buildCaptchaHtml } from './buildCaptchaHtml';
import { CAPTCHA_CLOSE_DELAY, type CaptchaConfig } from './captchaConfig';
import { CaptchaErrorView } from './CaptchaErrorView';
import { CaptchaPage } from './CaptchaPage';
import type { CaptchaPageHandle, CaptchaResult } from './captchaPageProps';
import { createCaptchaStyles } from './createCaptchaStyles';

export interface CaptchaHandle {
  open(): void;
  close(): void;
}

interface AliyunCaptchaProps {
  ref: Ref<CaptchaHandle>;
  config: CaptchaConfig;
  /** Sends the solution of the captcha, and resolves to whether the server has accepted it. */
  onVerify: (
    captchaVerifyParam: string,
  ) => Promise<Pick<CaptchaResult, 'captchaResult'> & Partial<CaptchaResult>>;
  onBizResult?: (result: unknown) => void;
  onError?: (error: string) => void;
  onReady?: () => void;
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

interface CaptchaMessage {
  type?: string;
  data?: unknown;
}

/**
 * Parses a message from the captcha's page. Returns an empty message if the text cannot be parsed.
 */
function parseCaptchaMessage(text: string): CaptchaMessage {
  try {
    return Object(JSON.parse(text)) as CaptchaMessage;
  } catch (error) {
    logger.error('Captcha message parse error:', error);
    return {};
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

  const verify = async (captchaVerifyParam: string) => {
    try {
      const { captchaResult, bizResult = true } = await onVerify(captchaVerifyParam);
      page.current?.showResult({ captchaResult, bizResult });
      // Close the modal even if the user has already closed it, because `onClose` reports the
      // success to the caller.
      if (captchaResult && bizResult) closeTimer.current = setTimeout(close, CAPTCHA_CLOSE_DELAY);
    } catch (failure) {
      logger.error('[Captcha] Verify failed:', failure);
      page.current?.showResult({ captchaResult: false, bizResult: false });
    }
  };

  const handleMessage = (text: string) => {
    const { type, data } = parseCaptchaMessage(text);
    if (type === 'log') logger.log('[Captcha]', data);
    if (type === 'ready') onReady?.();
    if (type === 'verify') void verify(String(data));
    if (type === 'bizResult') onBizResult?.(data);
    if (type === 'error') showError(String(data));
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
