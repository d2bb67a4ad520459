import { lines } from '@/ai';
import { formatTime } from '@/core/i18n/formatTime';

const WEEKDAYS = ['週日', '週一', '週二', '週三', '週四', '週五', '週六'];

/**
 * Returns the part of the prompt that changes with each round. This part must come last, because
 * the AI service caches a prompt only up to the first change.
 */
export function getGroupDirectorCurrentInfo(policy?: { extractMemories: boolean }): string {
  const now = new Date();
  return lines(
    '【目前資訊】',
    `- 目前時間：${formatTime(now, 'YYYY-MM-DD HH:mm:ss')} ${WEEKDAYS[now.getDay()]}`,
    policy && `- memory_policy: ${policy.extractMemories ? 'extract' : 'skip'}`,
    '請依照上面的系統規則與最近的群聊記錄，輸出這一輪的 XML response。',
  );
}
