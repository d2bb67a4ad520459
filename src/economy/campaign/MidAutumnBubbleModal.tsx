import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { cn } from '@/core/app';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import {
  Button,
  DIALOG_CARD_CLASS,
  DIALOG_PADDING_CLASS,
  GradientButton,
  OverlayModal,
  ThemedText,
  Toaster,
} from '@/ui/kit';
import { DimmedLayer } from '@/ui/kit/overlay/DimmedLayer';
import { MidAutumnBubbleFrame } from './MidAutumnBubbleFrame';

const MODAL_ANALYTICS_INFO = { id: 'mid_autumn_festival_26', title: '恭喜解锁中秋限定气泡' };

const SAMPLE_BUBBLE_PROPS = {
  height: 44,
  paddingHorizontal: 16,
  textClassName: '[font-size:16px]',
};
const BUTTON_CLASS = 'min-h-12 flex-1 px-2 py-2';
const LABEL_CLASS = 'text-center text-[15px] leading-5';

const trackModalClick = (content: string) =>
  sensorTrack.click('popup_window_click', { content_info: { content, ...MODAL_ANALYTICS_INFO } });

/** Shows a message from a role and a message from the user in the new bubble style. */
function SampleChat() {
  const { t } = useTranslation();
  return (
    <View className="mb-6 mt-5 h-[110px] w-[240px] max-w-full rounded-[32px] border border-text/10">
      <MidAutumnBubbleFrame
        {...SAMPLE_BUBBLE_PROPS}
        style={{ position: 'absolute', left: 27, top: 8, maxWidth: 213 }}
      >
        {t('中秋节快乐')}
      </MidAutumnBubbleFrame>
      <MidAutumnBubbleFrame
        {...SAMPLE_BUBBLE_PROPS}
        sender="user"
        style={{ position: 'absolute', right: 27, bottom: 8, maxWidth: 213 }}
      >
        {t('中秋节快乐')}
      </MidAutumnBubbleFrame>
    </View>
  );
}

interface MidAutumnBubbleModalProps {
  visible: boolean;
  onClose: () => void;
  /** Called when the user claims the new bubble style without applying it. */
  onClaim: () => void;
  /** Called when the user claims the new bubble style and applies it to all chats. */
  onClaimAndApply: () => void;
  /**
   * Whether the bubble is being applied. Disables both buttons. The user can still close the modal,
   * and then sees the result on the screen.
   */
  isApplying?: boolean;
}

/**
 * Shows the chat bubble (a style for messages) that the user has unlocked, and offers to apply it
 * to all chats.
 */
export function MidAutumnBubbleModal({
  visible,
  onClose,
  onClaim,
  onClaimAndApply,
  isApplying = false,
}: MidAutumnBubbleModalProps) {
  const { t } = useTranslation();
  useEffect(() => {
    if (visible) sensorTrack.view('popup_window_view', { content_info: MODAL_ANALYTICS_INFO });
  }, [visible]);

  const title = t('恭喜解锁中秋限定气泡');
  return (
    <OverlayModal visible={visible} aria-label={title} onRequestClose={onClose}>
      <DimmedLayer
        backdropClassName="bg-black/50"
        onPressBackdrop={onClose}
        className={DIALOG_PADDING_CLASS}
      >
        <View className={cn(DIALOG_CARD_CLASS, 'items-center bg-surface px-5 py-7')}>
          <ThemedText type="lg" role="heading" className="text-center font-semibold">
            {title}
          </ThemedText>
          <ThemedText type="comment" className="mt-1 text-center text-text/70">
            {t('该样式永久有效')}
          </ThemedText>
          <SampleChat />
          <View className="w-full flex-row gap-3">
            <Button
              variant="cancel"
              text={t('领取并套用')}
              accessibilityLabel={t('领取并套用')}
              disabled={isApplying}
              className={`${BUTTON_CLASS} bg-cancel/20`}
              textClassName={LABEL_CLASS}
              onPress={() => {
                trackModalClick('claim&use');
                onClaimAndApply();
              }}
            />
            <GradientButton
              text={t('领取')}
              disabled={isApplying}
              gradientColors={['#F1B1C1', '#FF6F9E']}
              className={BUTTON_CLASS}
              textClassName={LABEL_CLASS}
              onPress={() => {
                trackModalClick('claim');
                onClaim();
              }}
            />
          </View>
        </View>
      </DimmedLayer>
      <Toaster providerKey={MODAL_TOAST_PROVIDER_KEY} />
    </OverlayModal>
  );
}
