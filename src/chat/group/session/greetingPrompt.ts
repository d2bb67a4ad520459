import type { LocalMessage } from '@/model';
import type { GroupContextMessage } from '../director';

/** Stands in place of the user's words when a new group speaks first. */
export const GREETING: GroupContextMessage = {
  role: 'user',
  content:
    '（系統提示：使用者剛剛建立了這個群聊，群裡的成員第一次在這裡聚在一起。請每位成員依照自己的角色設定主動打聲招呼，彼此可以接一兩句話，但不要直接對使用者說話。）',
};

/** Is owed an answer like a message of the user, so that a reload does not lose the greeting. */
export const GREETING_REQUEST: LocalMessage = {
  id: 'group-greeting',
  role: 'user',
  content: '',
  createdAt: 0,
};
