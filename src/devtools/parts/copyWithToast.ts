import { copyText } from '@/platform/clipboard';
import { toast } from '@/platform/toast';

/** Copies a text to the clipboard, and shows the result in a toast. Never rejects. */
export const copyWithToast = (text: string): Promise<unknown> =>
  copyText(text).then(
    () => toast('已複製'),
    () => toast.error('複製失敗'),
  );
