import { inTurn } from '@/core/events';
import type { CommunityPost } from '../api';

type Changes = Partial<CommunityPost>;

/** What the server knows of a post, and how many presses it has not answered yet. */
interface Pending {
  known: Changes;
  presses: number;
}

const pending = new Map<string, Pending>();

interface Mark {
  before: Changes;
  after: Changes;
  show: (changes: Changes) => void;
  send: () => Promise<Changes>;
}

/**
 * Shows what the user has marked a post with at once, and takes it back when the server refuses.
 * Of several presses the last one counts: only that one answers true, or rejects.
 */
export async function changeMark(
  record: string,
  { before, after, show, send }: Mark,
): Promise<boolean> {
  const mark = pending.get(record) ?? { known: before, presses: 0 };
  pending.set(record, mark);
  mark.presses += 1;
  const settle = () => {
    mark.presses -= 1;
    if (mark.presses > 0) return false;
    pending.delete(record);
    show(mark.known);
    return true;
  };

  show(after);
  try {
    mark.known = await inTurn(record, send);
  } catch (failure) {
    if (settle()) throw failure;
    return false;
  }
  return settle();
}
