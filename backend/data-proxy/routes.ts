import { z } from 'zod';
import { notFound } from '../http/errors';
import { userRoute } from '../http/route';
import type { Route } from '../http/route';
import { topics } from './topics';

/** The tables of the data service, by id. */
const tables = new Map(Object.entries({ topics }));

const listSchema = z.object({
  tableId: z.string(),
  viewId: z.string().optional(),
  page: z.coerce.number().int().min(1).default(1),
  pageSize: z.coerce.number().int().min(1).max(100).default(20),
});
const itemSchema = z.object({ tableId: z.string(), id: z.coerce.number() });

function readTable(id: string) {
  const table = tables.get(id);
  if (!table) throw notFound('TableNotFound');
  return table;
}

export const dataProxyRoutes = (): Route[] => [
  userRoute('GET', '/v1/data-proxy/data/list', ({ fields }) => {
    const { tableId, page, pageSize } = fields(listSchema);
    const table = readTable(tableId);
    const end = page * pageSize;
    return { data: table.slice(end - pageSize, end), page, hasMore: end < table.length };
  }),
  userRoute('GET', '/v1/data-proxy/data/item', ({ fields }) => {
    const { tableId, id } = fields(itemSchema);
    const record = readTable(tableId).find((one) => one.id === id);
    if (!record) throw notFound('RecordNotFound');
    return { data: record };
  }),
];
