import { z } from 'zod';

export const pagingParametersSchema = z.object({
  limit: z.coerce.number().int().min(1).max(200).default(20),
  /**
   * The `loadMoreKey` of the previous page: either a number, or a time and an id as "<time>_<id>".
   */
  loadMoreKey: z
    .string()
    .regex(/^(\d{1,15}(_\d{1,15})?)?$/)
    .optional(),
});

export interface Page<T> {
  items: T[];
  hasMore: boolean;
  /** Empty on the last page. */
  loadMoreKey: string;
}

/**
 * Creates a page from database rows. The query must request one row more than the limit, which
 * shows whether there is a next page.
 */
export function toPage<T>(rows: T[], limit: number, getPagingCursor: (last: T) => string): Page<T> {
  const items = rows.slice(0, limit);
  const last = items.at(-1);
  const hasMore = rows.length > limit;
  return {
    items,
    hasMore,
    loadMoreKey: hasMore && last !== undefined ? getPagingCursor(last) : '',
  };
}

export const createPagingCursor = (time: number, id: number) => `${time}_${id}`;

/**
 * Parses the position after which a page begins, in the format "<time>_<id>". The id may be
 * missing.
 */
export function parsePagingCursor(key: string | undefined): { time: number; id: number } {
  const [time, id] = (key ?? '').split('_').map(Number);
  return { time: time || Number.MAX_SAFE_INTEGER, id: id || 0 };
}
