import { useSyncExternalStore } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { alertQueue, type AlertButton, type DrawnAlert } from '@/platform/alert';
import { Button } from './Button';
import { DANGER_TEXT } from './dangerText';
import { DimmedLayer } from './overlay/DimmedLayer';
import { OverlayModal } from './overlay/OverlayModal';

const BUTTON_LABELS = {
  default: 'text-text',
  cancel: 'text-text/70',
  destructive: DANGER_TEXT,
};

/** Draws the dialogs of `showAlert` where the system has none. Stands once, around all screens. */
export function AlertHost() {
  const alert = useSyncExternalStore(alertQueue.subscribe, alertQueue.first);
  // A new modal for each alert, because the latest one stands on top.
  return alert ? <AlertDialog key={alert.id} alert={alert} /> : null;
}

function AlertDialog({ alert }: { alert: DrawnAlert }) {
  const { t } = useTranslation();
  const { id, title, message, options } = alert;
  const buttons: AlertButton[] = alert.buttons.length > 0 ? alert.buttons : [{ text: t('好的') }];
  const isRow = buttons.length === 2;

  const close = (button?: AlertButton) => {
    alertQueue.remove(id);
    button?.onPress?.();
  };
  /** Back and Escape take the harmless way out, where there is one. */
  const dismiss = () => {
    const wayOut =
      buttons.length === 1 ? buttons[0] : buttons.find(({ style }) => style === 'cancel');
    if (wayOut) return close(wayOut);
    if (!options?.cancelable) return;
    close();
    options.onDismiss?.();
  };

  return (
    <OverlayModal onRequestClose={dismiss} aria-label={title}>
      <DimmedLayer
        backdropClassName="bg-black/50"
        onPressBackdrop={options?.cancelable ? dismiss : undefined}
        className="px-10"
      >
        <View
          role="alertdialog"
          aria-label={title}
          className="max-h-[80%] w-full max-w-[320px] rounded-3xl bg-surface px-5 pb-3 pt-6"
        >
          <Text
            role="heading"
            className="text-center text-[17px] font-semibold leading-6 text-text"
          >
            {title}
          </Text>
          {message ? (
            <ScrollView className="mt-2 grow-0">
              <Text className="text-center text-[15px] leading-[22px] text-text/80">{message}</Text>
            </ScrollView>
          ) : null}
          <View className={cn('mt-4 gap-1', isRow && 'flex-row')}>
            {buttons.map((button, index) => (
              <Button
                key={index}
                text={button.text}
                onPress={() => close(button)}
                className={cn('min-h-11 rounded-full px-3 py-2', isRow && 'flex-1')}
                textClassName={cn(
                  'text-center text-[17px]',
                  BUTTON_LABELS[button.style ?? 'default'],
                )}
              />
            ))}
          </View>
        </View>
      </DimmedLayer>
    </OverlayModal>
  );
}
