import { showAlert } from '@/platform/alert';

/** Shows a confirmation dialog. Resolves to whether the user has confirmed. */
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
