import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Linking } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { copyText } from '@/platform/clipboard';
import { isWeb } from '@/platform/device';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { Button, GradientButton, ModalCenter, ThemedText, useScreenTaskStarter } from '@/ui/kit';

/** Shows toasts in front of the modal. */
const MODAL_TOAST_OPTIONS = { providerKey: MODAL_TOAST_PROVIDER_KEY };

interface CrisisInterventionModalProps {
  visible: boolean;
  onClose: () => void;
}

/** Returns the phone number in a text, which is the only long number there. */
const findPhoneNumber = (text: string): string => text.match(/\d{4,}/)?.[0] ?? '';

/**
 * Returns a function that opens the phone app with the hotline's number. If this fails, `onOpened`
 * does not run, so that the modal stays open and the user can read the number.
 */
function useCallHotline(hotline: string, onOpened: () => void): () => Promise<void> {
  const { t } = useTranslation();
  const begin = useScreenTaskStarter();
  return async () => {
    const { isStillCurrent } = begin();
    try {
      await Linking.openURL(`tel:${hotline}`);
      if (isStillCurrent()) onOpened();
    } catch {
      toast.error(t('打开链接失败'), MODAL_TOAST_OPTIONS);
    }
  };
}

async function copyHotline(hotline: string): Promise<void> {
  try {
    await copyText(hotline);
    toast.success(i18n.t('复制成功'), MODAL_TOAST_OPTIONS);
  } catch {
    toast.error(i18n.t('复制失败'), MODAL_TOAST_OPTIONS);
  }
}

/** Offers help if moderation has refused a message because the user may be at risk of self-harm. */
export function CrisisInterventionModal({ visible, onClose }: CrisisInterventionModalProps) {
  const { t } = useTranslation();
  const title = t('安全关怀提醒');
  const text = t(
    '察觉到你当下状态不佳，我们十分担心你。你可随时拨打24小时心理援助热线：12356，请善待自己。',
  );
  // Read the number from the translated text, because the translations name different hotlines.
  const hotline = findPhoneNumber(text);
  const callHotline = useCallHotline(hotline, onClose);

  useEffect(() => {
    if (visible) {
      sensorTrack.view('popup_window_view', { content_info: { id: 'safety_help', title } });
    }
  }, [visible, title]);

  const track = (content: 'call_hotline' | 'no_need') =>
    sensorTrack.click('popup_window_click', {
      content_info: { content, id: 'safety_help', title },
    });

  const accept = () => {
    track('call_hotline');
    // Many browsers cannot make phone calls, so copy the number instead.
    void (isWeb ? copyHotline(hotline) : callHotline());
  };
  const decline = () => {
    track('no_need');
    onClose();
  };

  return (
    // A press outside the modal or on Android's back button may be accidental, so `onClose` does
    // nothing. Only the modal's own buttons close it.
    <ModalCenter visible={visible} aria-label={title} onClose={() => undefined}>
      <ThemedText type="subtitle" role="heading" className="text-center">
        {title}
      </ThemedText>
      <ThemedText type="moment" className="mt-4 text-center text-text/80">
        {text}
      </ThemedText>
      {isWeb ? (
        <ThemedText selectable type="3xl" className="mt-4 text-center font-semibold">
          {hotline}
        </ThemedText>
      ) : null}
      <GradientButton
        text={t(isWeb ? '复制' : '拨打热线')}
        className="mt-5 min-h-12 w-full py-3"
        textClassName="text-[16px]"
        onPress={accept}
      />
      <Button
        variant="cancel"
        text={t('暂不需要')}
        className="mt-3 min-h-12 w-full"
        onPress={decline}
      />
    </ModalCenter>
  );
}
