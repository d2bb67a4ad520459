import { useImperativeHandle, useMemo, useRef, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { OverlayModal, Toaster } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { buildCaptchaHtml } from './buildCaptchaHtml';
import type { CaptchaConfig } from './captchaConfig';
import { CaptchaErrorView } from './CaptchaErrorView';
import { CaptchaPage } from './CaptchaPage';
import type { CaptchaPageHandle } from './captchaPageProps';
import { createCaptchaStyles } from './createCaptchaStyles';
import { useCaptchaSession, type CaptchaCallbacks } from './useCaptchaSession';

export interface CaptchaHandle {
  open(): void;
  close(): void;
}

interface AliyunCaptchaProps extends CaptchaCallbacks {
  ref: Ref<CaptchaHandle>;
  config: CaptchaConfig;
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

/** A captcha in a modal, which closes shortly after the captcha is solved. */
export function AliyunCaptcha({ ref, config, ...callbacks }: AliyunCaptchaProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const styles = useMemo(() => createCaptchaStyles(colors), [colors]);
  const html = useCaptchaHtml(config);
  const page = useRef<CaptchaPageHandle>(null);
  const { isOpen, open, close, error, retry, handleMessage, handlePageError } = useCaptchaSession(
    callbacks,
    (result) => page.current?.showResult(result),
  );
  useImperativeHandle(ref, () => ({ open, close }));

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
              ref={page}
              html={html}
              onMessage={handleMessage}
              onError={handlePageError}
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
