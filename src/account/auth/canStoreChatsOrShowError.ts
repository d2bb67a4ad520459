import { i18n } from '@/core/i18n';
import { isBrowserFileStorageBlocked, isInsecurePage } from '@/platform/device';
import { toast } from '@/platform/toast';
import { ACCOUNT_TOAST_OPTIONS } from './failures';

/** Returns the reason why this browser cannot store chats, or undefined if it can. */
async function findStorageProblemText(): Promise<string | undefined> {
  if (isInsecurePage) return '聊天记录只能在安全连接（https）下保存';
  const isPrivateWindow = await isBrowserFileStorageBlocked();
  return isPrivateWindow ? '隐私窗口无法保存聊天记录，请在普通窗口中打开' : undefined;
}

/**
 * Resolves to whether this browser can store chats. If not, shows the reason. Call it before a
 * sign-in.
 */
export async function canStoreChatsOrShowError(): Promise<boolean> {
  const problem = await findStorageProblemText();
  if (problem) toast.error(i18n.t(problem), ACCOUNT_TOAST_OPTIONS);
  return !problem;
}
