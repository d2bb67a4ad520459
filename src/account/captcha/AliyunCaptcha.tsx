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
import type { CaptchaAnswer, CaptchaPageHandle } from './captchaPageProps';
import { createCaptchaStyles } from './createCaptchaStyles';
import { readCaptchaMessage } from './readCaptchaMessage';

export interface CaptchaHandle {
  open(): void;
  close(): void;
}

interface AliyunCaptchaProps {
  ref: Ref<CaptchaHandle>;
  config: CaptchaConfig;
  /** Says whether the solution was good for what the caller needed it for. */
  onVerify: (
    captchaVerifyParam: string,
  ) => Promise<Pick<CaptchaAnswer, 'captchaResult'> & Partial<CaptchaAnswer>>;
  onBizResult?: (result: unknown) => void;
  onError?: (error: string) => void;
  onReady?: () => void;
  onClose?: () => void;
}

function useCaptchaHtml(config: CaptchaConfig): string {
  const { colors, colorScheme } = useTheme();
  const { prefix, sceneId, region = 'cn', language = 'cn' } = config;
  const { slideWidth = 320, slideHeight = 40 } = config;
  // The card is as dark as the theme, and the page's own grey could not be read on it.
  const titleColor = colorScheme === 'dark' ? rgbToHex(colors.text) : undefined;
  return useMemo(
    () =>
      buildCaptchaHtml({ region, prefix, sceneId, slideWidth, slideHeight, language }, titleColor),
    [region, prefix, sceneId, slideWidth, slideHeight, language, titleColor],
  );
}

/** A captcha over the screen. It closes by itself a moment after it was solved. */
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
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [isOpen, setIsOpen] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const [reloads, setReloads] = useState(0);

  const close = () => {
    clearTimeout(closing.current);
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

  const fail = (shown: string, reported = shown) => {
    logger.error('[Captcha] Error:', reported);
    setError(shown);
    onError?.(reported);
  };

  const verify = async (captchaVerifyParam: string) => {
    try {
      const { captchaResult, bizResult = true } = await onVerify(captchaVerifyParam);
      page.current?.answer({ captchaResult, bizResult });
      // Also for who has closed it meanwhile: the caller learns of a success when it closes.
      if (captchaResult && bizResult) closing.current = setTimeout(close, CAPTCHA_CLOSE_DELAY);
    } catch (reason) {
      logger.error('[Captcha] Verify failed:', reason);
      page.current?.answer({ captchaResult: false, bizResult: false });
    }
  };

  const hear = (text: string) => {
    const { type, data } = readCaptchaMessage(text);
    if (type === 'log') logger.log('[Captcha]', data);
    else if (type === 'ready') onReady?.();
    else if (type === 'verify') void verify(data as string);
    else if (type === 'bizResult') onBizResult?.(data);
    else if (type === 'error') fail(String(data));
  };

  const retry = () => {
    setError(null);
    setReloads((count) => count + 1);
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
              key={reloads}
              ref={page}
              html={html}
              onMessage={hear}
              onError={() => fail('WebView 加载失败', 'WebView load failed')}
            />
          ) : (
            <CaptchaErrorView error={error} onRetry={retry} />
          )}
        </View>
      </View>
      {/* The app's own toasts stand below the dialog, and say why no code was sent. */}
      <Toaster />
    </OverlayModal>
  );
}
