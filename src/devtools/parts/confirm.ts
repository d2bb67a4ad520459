import { showAlert } from '@/platform/alert';

/** Asks the user to confirm something. Resolves to false if the dialog is dismissed. */
export const confirm = (
  title: string,
  message: string,
  label = '確定',
  isDestructive = false,
): Promise<boolean> =>
  new Promise((answer) =>
    showAlert(
      title,
      message,
      [
        { text: '取消', style: 'cancel', onPress: () => answer(false) },
        {
          text: label,
          style: isDestructive ? 'destructive' : 'default',
          onPress: () => answer(true),
        },
      ],
      { cancelable: true, onDismiss: () => answer(false) },
    ),
  );
