import { copyText } from '@/platform/clipboard';
import { toast } from '@/platform/toast';

/** Copies a text, and shows whether that has succeeded. Never rejects. */
export const copyWithToast = (text: string): Promise<unknown> =>
  copyText(text).then(
    () => toast('已複製'),
    () => toast.error('複製失敗'),
  );
