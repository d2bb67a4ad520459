import { lines } from '@/ai';
import { formatTime } from '@/core/i18n/formatTime';
import type { MomentItem } from '@/model';

interface MomentOptions {
  includeImageDescription?: boolean;
  includeInteractions?: boolean;
  /** The names of the users and roles, by id. */
  nameMap?: Readonly<Record<string, string | undefined>>;
}

/** Indents all further lines of a text with several lines. */
const indent = (text: string) => text.trim().replace(/\n/g, '\n  ');

/** Formats moments as a list, with their images, likes and comments below each. */
export function formatMomentsForPrompt(
  moments: readonly MomentItem[],
  { includeImageDescription, includeInteractions, nameMap = {} }: MomentOptions = {},
): string {
  const nameOf = (id: string) => nameMap[id] || id;
  const describe = ({ createdAt, content, likes, comments, ...moment }: MomentItem) => {
    const seen = includeImageDescription && moment.imageUnderstandResult;
    return lines(
      `- [${formatTime(createdAt, 'YYYY-MM-DD HH:mm')}] ${indent(content) || '（無文字）'}`,
      seen && `  圖片內容：${indent(seen)}`,
      includeInteractions && likes.length > 0 && `  按讚：${likes.map(nameOf).join('、')}`,
      ...(includeInteractions ? comments : []).map(
        (comment) => `  留言：${nameOf(comment.userId)}：${indent(comment.content)}`,
      ),
    );
  };
  return moments.map(describe).join('\n');
}
