import { router } from 'expo-router';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { bindPhoneModalVisibleAtom, useAtom } from '@/core/state';
import { TopicModalCloseIcon } from '@/ui/icons';
import { Button, GradientButton, ModalCenter, ThemedText } from '@/ui/kit';
import { PhoneIllustration } from './PhoneIllustration';

const BIND_PHONE_NUMBER_ANALYTICS_INFO = { id: 'bind_phone', title: '绑定手机号' };

/**
 * Explains that an action requires a phone number, and opens the screen on which the user can bind
 * a number. The texts exist only in Chinese, because the app accepts only numbers from mainland
 * China.
 */
export function AutoShowBindPhoneModal() {
  const { t } = useTranslation();
  const [isVisible, setIsVisible] = useAtom(bindPhoneModalVisibleAtom);
  useEffect(() => {
    if (isVisible)
      sensorTrack.view('popup_window_view', { content_info: BIND_PHONE_NUMBER_ANALYTICS_INFO });
  }, [isVisible]);

  const trackAndClose = (content: 'close' | 'bind') => {
    sensorTrack.click('popup_window_click', {
      content_info: { ...BIND_PHONE_NUMBER_ANALYTICS_INFO, content },
    });
    setIsVisible(false);
  };

  return (
    <ModalCenter visible={isVisible} aria-label="綁定手機號" onClose={() => trackAndClose('close')}>
      <Button
        accessibilityLabel={t('关闭')}
        className="absolute right-1 top-1 z-10 h-11 w-11"
        onPress={() => trackAndClose('close')}
      >
        <View className="h-6 w-6 items-center justify-center rounded-full bg-cancel">
          <TopicModalCloseIcon width={12} height={12} color="white" />
        </View>
      </Button>
      <PhoneIllustration />
      <ThemedText type="subtitle" role="heading" className="mt-3 text-center">
        綁定手機號
      </ThemedText>
      <ThemedText type="moment" className="mb-6 mt-2 text-center text-text/70">
        {'根據國家法律法規\n該操作需綁定手機號'}
      </ThemedText>
      <GradientButton
        className="w-full"
        text="立即綁定"
        onPress={() => {
          trackAndClose('bind');
          router.navigate('/setting/bind-phone');
        }}
      />
    </ModalCenter>
  );
}
