import { showAlert } from '@/platform/alert';

interface ConfirmOptions {
  title: string;
  message: string;
  confirmText?: string;
  isDestructive?: boolean;
}

/** Asks the user to confirm an action. Resolves to false if the user cancels or closes the dialog. */
export const confirm = ({
  title,
  message,
  confirmText = '確定',
  isDestructive = false,
}: ConfirmOptions): Promise<boolean> =>
  new Promise((resolve) =>
    showAlert(
      title,
      message,
      [
        { text: '取消', style: 'cancel', onPress: () => resolve(false) },
        {
          text: confirmText,
          style: isDestructive ? 'destructive' : 'default',
          onPress: () => resolve(true),
        },
      ],
      { cancelable: true, onDismiss: () => resolve(false) },
    ),
  );
