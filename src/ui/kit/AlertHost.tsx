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

/** If an alert has two buttons: the `kind` of each button, by its `style`. */
const BUTTON_KINDS = { default: 'main', cancel: 'quiet', destructive: 'danger' } as const;
/** If an alert has more than two buttons: the text classes of each button, by its `style`. */
const LIST_TEXT_CLASSES = {
  default: 'text-text',
  cancel: 'text-text/70',
  destructive: DANGER_TEXT_CLASS,
};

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
  /**
   * Handles the back button, Escape, and presses on the backdrop. If the user has to choose between
   * several buttons, the alert stays open.
   */
  const dismiss = () => {
    const cancelButton = buttons.find(({ style }) => style === 'cancel');
    if (cancelButton) {
      close(cancelButton);
    } else if (options?.cancelable) {
      close();
      options.onDismiss?.();
    } else if (buttons.length === 1) {
      close(buttons[0]);
    }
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
          <AlertButtons buttons={buttons} onPress={close} />
        </View>
      </DimmedLayer>
    </OverlayModal>
  );
}

interface AlertButtonsProps {
  buttons: AlertButton[];
  onPress: (button: AlertButton) => void;
}

function AlertButtons({ buttons, onPress }: AlertButtonsProps) {
  if (buttons.length > 2) {
    return (
      <View className="-mb-3 mt-4 w-full gap-1">
        {buttons.map((button, index) => (
          <Button
            key={index}
            text={button.text}
            onPress={() => onPress(button)}
            className="min-h-11 rounded-full px-3 py-2"
            textClassName={cn(
              'text-center text-[16px]',
              LIST_TEXT_CLASSES[button.style ?? 'default'],
            )}
          />
        ))}
      </View>
    );
  }
  return (
    <View className="mt-6 w-full flex-row gap-3">
      {buttons.map((button, index) => (
        <DialogButton
          key={index}
          kind={buttons.length === 1 ? 'main' : BUTTON_KINDS[button.style ?? 'default']}
          text={button.text ?? ''}
          onPress={() => onPress(button)}
        />
      ))}
    </View>
  );
}
