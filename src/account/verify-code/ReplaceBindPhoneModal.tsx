import { useEffect } from 'react';
import { View } from 'react-native';
import { Path } from 'react-native-svg';
import { sensorTrack } from '@/core/analytics';
import { Icon } from '@/ui/icons/Icon';
import { Button, GlassModal, ThemedText } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';

const MODAL_ANALYTICS_INFO = { id: 'already_bound', title: '该手机号已被绑定' };

function WarningIcon() {
  const { colors } = useTheme();
  return (
    <Icon width={84} view={[24, 24]}>
      <Path
        d="M10.4 4.3 2.9 17.2a1.85 1.85 0 0 0 1.6 2.8h15a1.85 1.85 0 0 0 1.6-2.8L13.6 4.3a1.85 1.85 0 0 0-3.2 0ZM12 9v4.4M12 16.5v.1"
        stroke={rgbToHex(colors.danger)}
        strokeWidth={1.5}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Icon>
  );
}

interface ReplaceBindPhoneModalProps {
  visible: boolean;
  onClose: () => void;
}

/**
 * Asks for another phone number, because the entered number belongs to another account. The texts
 * are always in Chinese, because the app accepts only phone numbers from mainland China.
 */
export function ReplaceBindPhoneModal({ visible, onClose }: ReplaceBindPhoneModalProps) {
  useEffect(() => {
    if (visible) sensorTrack.view('popup_window_view', { content_info: MODAL_ANALYTICS_INFO });
  }, [visible]);

  const tryAnother = () => {
    sensorTrack.click('popup_window_click', {
      content_info: { ...MODAL_ANALYTICS_INFO, content: 'try_another' },
    });
    onClose();
  };

  return (
    <GlassModal
      visible={visible}
      aria-label="該手機號已被綁定"
      showCloseButton={false}
      onClose={onClose}
    >
      <View className="items-center gap-3">
        <WarningIcon />
        <ThemedText type="xl" role="heading" className="text-center font-semibold">
          該手機號已被綁定
        </ThemedText>
        <ThemedText className="mb-4 text-center text-text/70">換個手機號試試吧</ThemedText>
        <Button variant="confirm" text="知道了" onPress={tryAnother} />
      </View>
    </GlassModal>
  );
}
