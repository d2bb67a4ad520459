/*
 * Serves read-only tables of records, either a page at a time or one record by its id. Both routes
 * validate the query first, then look up the table, and throw a not-found error if the table is
 * unknown.
 */
import { z } from 'zod';
import { notFound } from '../http/errors';
import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';
import { chatTopicRecords } from './chatTopicRecords';

/**
 * The tables that the app can read, by table id. So far, there is only the table of conversation
 * topics.
 */
const chatTopicsByTableId = new Map(Object.entries({ topics: chatTopicRecords }));

const chatTopicListQuerySchema = z.object({
  tableId: z.string(),
  viewId: z.string().optional(),
  page: z.coerce.number().int().min(1).default(1),
  pageSize: z.coerce.number().int().min(1).max(100).default(20),
});
const chatTopicQuerySchema = z.object({ tableId: z.string(), id: z.coerce.number() });

function getChatTopicsOrThrow(id: string) {
  const table = chatTopicsByTableId.get(id);
  if (!table) throw notFound('TableNotFound');
  return table;
}

export const createChatTopicRoutes = (): Route[] => [
  createAuthenticatedRoute('GET', '/v1/data-proxy/data/list', ({ fields }) => {
    const { tableId, page, pageSize } = fields(chatTopicListQuerySchema);
    const table = getChatTopicsOrThrow(tableId);
    // `end` is exclusive: page 2 with 20 records covers the indexes 20 to 39. With 45 records,
    // page 3 returns the last 5, and `hasMore` is false because 60 is not below 45. A page past
    // the end is empty.
    const end = page * pageSize;
    return { data: table.slice(end - pageSize, end), page, hasMore: end < table.length };
  }),
  createAuthenticatedRoute('GET', '/v1/data-proxy/data/item', ({ fields }) => {
    const { tableId, id } = fields(chatTopicQuerySchema);
    const record = getChatTopicsOrThrow(tableId).find((one) => one.id === id);
    if (!record) throw notFound('RecordNotFound');
    return { data: record };
  }),
];
