import { showAlert } from '@/platform/alert';

/** Resolves to false if the user cancels or closes the dialog. */
export const confirm = (
  title: string,
  message: string,
  label = '確定',
  isDestructive = false,
): Promise<boolean> =>
  new Promise((resolve) =>
    showAlert(
      title,
      message,
      [
        { text: '取消', style: 'cancel', onPress: () => resolve(false) },
        {
          text: label,
          style: isDestructive ? 'destructive' : 'default',
          onPress: () => resolve(true),
        },
      ],
      { cancelable: true, onDismiss: () => resolve(false) },
    ),
  );
