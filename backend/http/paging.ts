import { z } from 'zod';

/** How lists are asked for, in a query as well as in a body. */
export const pageShape = z.object({
  limit: z.coerce.number().int().min(1).max(200).default(20),
  /** A key of this server: a number, or a position as `positionKey` writes it. */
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

/** Cuts a list that was read with one row more than asked for. */
export function toPage<T>(rows: T[], limit: number, keyOf: (last: T) => string): Page<T> {
  const items = rows.slice(0, limit);
  const last = items.at(-1);
  const hasMore = rows.length > limit;
  return { items, hasMore, loadMoreKey: hasMore && last !== undefined ? keyOf(last) : '' };
}

export const positionKey = (time: number, id: number) => `${time}_${id}`;

/** The position after which a page begins, written as "<time>_<id>"; a time alone will do. */
export function readPosition(key: string | undefined): { time: number; id: number } {
  const [time, id] = (key ?? '').split('_').map(Number);
  return { time: time || Number.MAX_SAFE_INTEGER, id: id || 0 };
}
