import { i18n } from '@/core/i18n';
import { isInsecurePage, refusesFiles } from '@/platform/device';
import { toast } from '@/platform/toast';
import { API_TOAST } from './failures';

async function findObstacle(): Promise<string | undefined> {
  if (isInsecurePage) return '聊天记录只能在安全连接（https）下保存';
  return (await refusesFiles()) ? '隐私窗口无法保存聊天记录，请在普通窗口中打开' : undefined;
}

/** Says it in words where a browser cannot keep chats, before anybody signs in there. */
export async function canKeepChats(): Promise<boolean> {
  const obstacle = await findObstacle();
  if (obstacle) toast.error(i18n.t(obstacle), API_TOAST);
  return !obstacle;
}
