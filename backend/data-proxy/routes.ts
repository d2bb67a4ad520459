import { z } from 'zod';
import { notFound } from '../http/errors';
import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';
import { topicRecords } from './topicRecords';

/** The tables from which the app can request records, by id. */
const dataTables = new Map(Object.entries({ topics: topicRecords }));

const tableListSchema = z.object({
  tableId: z.string(),
  viewId: z.string().optional(),
  page: z.coerce.number().int().min(1).default(1),
  pageSize: z.coerce.number().int().min(1).max(100).default(20),
});
const tableItemSchema = z.object({ tableId: z.string(), id: z.coerce.number() });

function requireTable(id: string) {
  const table = dataTables.get(id);
  if (!table) throw notFound('TableNotFound');
  return table;
}

export const createChatTopicRoutes = (): Route[] => [
  createAuthenticatedRoute('GET', '/v1/data-proxy/data/list', ({ fields }) => {
    const { tableId, page, pageSize } = fields(tableListSchema);
    const table = requireTable(tableId);
    const end = page * pageSize;
    return { data: table.slice(end - pageSize, end), page, hasMore: end < table.length };
  }),
  createAuthenticatedRoute('GET', '/v1/data-proxy/data/item', ({ fields }) => {
    const { tableId, id } = fields(tableItemSchema);
    const record = requireTable(tableId).find((one) => one.id === id);
    if (!record) throw notFound('RecordNotFound');
    return { data: record };
  }),
];
