import { lines } from '@/ai';
import { formatTime } from '@/core/i18n/formatTime';
import type { MomentItem } from '@/model';

interface MomentFormatOptions {
  includeImageDescription?: boolean;
  includeInteractions?: boolean;
  /** The names of the users and roles, by id. */
  nameMap?: Readonly<Record<string, string | undefined>>;
}

/** Indents all lines except the first, so that they align with the text of the list item. */
const indentLines = (text: string) => text.trim().replace(/\n/g, '\n  ');

/**
 * Formats moments (posts in the feed) as a list. The options add descriptions of the images, and
 * the likes and comments.
 */
export function formatMomentsForPrompt(
  moments: readonly MomentItem[],
  { includeImageDescription, includeInteractions, nameMap = {} }: MomentFormatOptions = {},
): string {
  const getName = (id: string) => nameMap[id] || id;
  const describe = ({ createdAt, content, likes, comments, ...moment }: MomentItem) => {
    const imageDescription = includeImageDescription && moment.imageUnderstandResult;
    return lines(
      `- [${formatTime(createdAt, 'YYYY-MM-DD HH:mm')}] ${indentLines(content) || '（無文字）'}`,
      imageDescription && `  圖片內容：${indentLines(imageDescription)}`,
      includeInteractions && likes.length > 0 && `  按讚：${likes.map(getName).join('、')}`,
      ...(includeInteractions ? comments : []).map(
        (comment) => `  留言：${getName(comment.userId)}：${indentLines(comment.content)}`,
      ),
    );
  };
  return moments.map(describe).join('\n');
}
