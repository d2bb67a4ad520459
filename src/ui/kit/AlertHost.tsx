import { useSyncExternalStore } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { cn } from '@/core/app';
import { alertQueue, type AlertButton, type QueuedAlert } from '@/platform/alert';
import { Button } from './Button';
import { DANGER_TEXT_CLASS } from './dangerText';
import { DialogButton } from './DialogButton';
import { DIALOG_CARD_CLASS, DIALOG_PADDING_CLASS } from './overlay/dialogCard';
import { DimmedLayer } from './overlay/DimmedLayer';
import { OverlayModal } from './overlay/OverlayModal';
import { ThemedText } from './ThemedText';

const BUTTON_LABELS = {
  default: 'text-text',
  cancel: 'text-text/70',
  destructive: DANGER_TEXT_CLASS,
};

const BUTTON_KINDS = { default: 'main', cancel: 'quiet', destructive: 'danger' } as const;

/**
 * Shows the alerts of `showAlert` on platforms without native alerts. The app renders this
 * component once.
 */
export function AlertHost() {
  const alert = useSyncExternalStore(alertQueue.subscribe, alertQueue.first);
  // The key creates a new modal for each alert. The modal that opened last is in front, so a reused
  // modal could be covered by another one.
  return alert ? <AlertDialog key={alert.id} alert={alert} /> : null;
}

function AlertDialog({ alert }: { alert: QueuedAlert }) {
  const { t } = useTranslation();
  const { id, title, message, options } = alert;
  const buttons: AlertButton[] = alert.buttons.length > 0 ? alert.buttons : [{ text: t('好的') }];

  const close = (button?: AlertButton) => {
    alertQueue.remove(id);
    button?.onPress?.();
  };
  /** The back button and Escape work like the cancel button, or like the only button. */
  const dismiss = () => {
    const cancelOrOnlyButton =
      buttons.length === 1 ? buttons[0] : buttons.find(({ style }) => style === 'cancel');
    if (cancelOrOnlyButton) return close(cancelOrOnlyButton);
    if (!options?.cancelable) return;
    close();
    options.onDismiss?.();
  };

  return (
    <OverlayModal onRequestClose={dismiss} aria-label={title}>
      <DimmedLayer
        backdropClassName="bg-black/50"
        onPressBackdrop={options?.cancelable ? dismiss : undefined}
        className={DIALOG_PADDING_CLASS}
      >
        <View
          role="alertdialog"
          aria-label={title}
          className={cn(DIALOG_CARD_CLASS, 'max-h-[80%] items-center bg-surface p-6')}
        >
          <ThemedText type="subtitle" role="heading" className="text-center">
            {title}
          </ThemedText>
          {message ? (
            <ScrollView className="mt-2 w-full grow-0">
              <ThemedText type="moment" className="text-center text-text/70">
                {message}
              </ThemedText>
            </ScrollView>
          ) : null}
          {buttons.length > 2 ? (
            <View className="-mb-3 mt-4 w-full gap-1">
              {buttons.map((button, index) => (
                <Button
                  key={index}
                  text={button.text}
                  onPress={() => close(button)}
                  className="min-h-11 rounded-full px-3 py-2"
                  textClassName={cn(
                    'text-center text-[16px]',
                    BUTTON_LABELS[button.style ?? 'default'],
                  )}
                />
              ))}
            </View>
          ) : (
            <View className="mt-6 w-full flex-row gap-3">
              {buttons.map((button, index) => (
                <DialogButton
                  key={index}
                  kind={buttons.length === 1 ? 'main' : BUTTON_KINDS[button.style ?? 'default']}
                  text={button.text ?? ''}
                  onPress={() => close(button)}
                />
              ))}
            </View>
          )}
        </View>
      </DimmedLayer>
    </OverlayModal>
  );
}
