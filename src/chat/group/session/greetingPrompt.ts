import type { LocalMessage } from '@/model';
import type { GroupContextMessage } from '../director';

/**
 * The request that makes the members of a new group greet each other. Sent to the AI in place of a
 * message from the user.
 */
export const GREETING_PROMPT: GroupContextMessage = {
  role: 'user',
  content:
    '（系統提示：使用者剛剛建立了這個群聊，群裡的成員第一次在這裡聚在一起。請每位成員依照自己的角色設定主動打聲招呼，彼此可以接一兩句話，但不要直接對使用者說話。）',
};

/**
 * A message that is never shown. The greeting is handled as a reply to this message, so that the app
 * requests the greeting again if a reload has interrupted it.
 */
export const GREETING_TRIGGER_MESSAGE: LocalMessage = {
  id: 'group-greeting',
  role: 'user',
  content: '',
  createdAt: 0,
};
