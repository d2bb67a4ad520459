import { setTimeout } from './node';

interface Alert {
  title: string;
  message: string;
  buttons: { text: string; press: () => void }[];
}

type AlertConfig = Record<string, string | undefined> & { buttons?: Record<string, string>[] };

const noop = () => undefined;
/** Android's constants for the buttons of an alert, in display order. */
const BUTTON_IDS = { buttonNeutral: -3, buttonNegative: -2, buttonPositive: -1 };

/** Simulates system alerts, which cover the whole app. */
export function simulateAlerts() {
  const open: Alert[] = [];
  const show = (config: AlertConfig, buttons: Alert['buttons']) => {
    const alert: Alert = {
      title: config.title ?? '',
      message: config.message ?? '',
      buttons: buttons.map(({ text, press }) => ({
        text,
        press: () => {
          open.splice(open.indexOf(alert), 1);
          setTimeout(press, 50);
        },
      })),
    };
    open.push(alert);
  };
  const modules = {
    AlertManager: {
      alertWithArgs: (config: AlertConfig, answer: (id: number) => void) =>
        show(
          config,
          (config.buttons ?? [{ 0: 'OK' }])
            .flatMap((button) => Object.entries(button))
            .map(([id, text]) => ({ text, press: () => answer(Number(id)) })),
        ),
    },
    DialogManagerAndroid: {
      getConstants: () => ({
        buttonClicked: 'buttonClicked',
        dismissed: 'dismissed',
        ...BUTTON_IDS,
      }),
      showAlert: (
        config: AlertConfig,
        _fail: unknown,
        answer: (action: string, key: number) => void = noop,
      ) =>
        show(
          config,
          Object.entries(BUTTON_IDS)
            .filter(([name]) => config[name])
            .map(([name, key]) => ({
              text: config[name]!,
              press: () => answer('buttonClicked', key),
            })),
        ),
    },
  };
  return { modules, current: () => open.at(-1) };
}
