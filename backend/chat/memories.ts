/*
 * Stores what roles remember in a conversation and lets the app create, edit, delete, list and
 * import these memories. The app identifies a memory by its own client id within a conversation;
 * the numeric row id is created here and returned as text. Each route passes the `cid` through
 * `findChatId` before its statement runs, because the SQL filters by conversation and not by user.
 * Single creation and import share `addMemoryToConversation` but treat a duplicate differently:
 * the first fails, the second reports the existing row.
 */
import { z } from 'zod';
import type { MemoryImportResult, MemoryPage, RemoteMemory } from '@/roles/memorySync';
import type { BackendContext } from '../context';
import { ApiError, notFound } from '../http/errors';
import {
  createPagingCursor,
  pagingParametersSchema,
  parsePagingCursor,
  toPage,
} from '../http/paging';
import { createAuthenticatedRoute } from '../http/route';
import type { Route, UserRequest } from '../http/route';
import { getConversationOrThrow } from './conversations';

const chatIdSchema = z.object({ cid: z.string() });
const memorySchema = z.object({
  clientMemoryId: z.string().min(1).max(100),
  memberId: z.string(),
  content: z.string().min(1).max(2000),
  clientMemoryTs: z.number().int().positive(),
});
/**
 * The id has no length limits here because it is only compared: an unsuitable one simply matches
 * no row.
 */
const memoryIdSchema = chatIdSchema.extend({ clientMemoryId: z.string() });
const memoryListQuerySchema = pagingParametersSchema.extend({
  cid: z.string(),
  memberId: z.string(),
});

type NewMemory = z.infer<typeof memorySchema>;

/**
 * Lists only the columns that are read here. The queries return whole rows, which also contain the
 * conversation and the member.
 */
interface MemoryRow {
  id: number;
  client_memory_id: string;
  client_memory_ts: number;
  content: string;
}

const formatMemoryForApp = (row: MemoryRow): RemoteMemory => ({
  id: String(row.id),
  clientMemoryId: row.client_memory_id,
  clientMemoryTs: row.client_memory_ts,
  content: row.content,
});

/** Stores a memory and returns the new row. Returns undefined if the memory already exists. */
export const addMemoryToConversation = ({ db }: BackendContext, cid: string, memory: NewMemory) =>
  db
    .prepare(
      `INSERT INTO memories (cid, member_id, client_memory_id, client_memory_ts, content)
       VALUES (:cid, :memberId, :clientMemoryId, :clientMemoryTs, :content)
       ON CONFLICT DO NOTHING RETURNING *`,
    )
    .get({ cid, ...memory }) as MemoryRow | undefined;

export const createMemoryRoutes = (context: BackendContext): Route[] => {
  const { db } = context;
  // Throws unless the user can access the conversation. Callers use it as an argument of the
  // statement, so it runs before the database is changed.
  const findChatId = (request: UserRequest, cid: string) =>
    getConversationOrThrow(context, request.userId, cid).cid;

  return [
    createAuthenticatedRoute('POST', '/v1/chat/memories', (request) => {
      const { cid, ...memory } = request.body(memorySchema.extend(chatIdSchema.shape));
      const created = addMemoryToConversation(context, findChatId(request, cid), memory);
      // No row comes back when `ON CONFLICT DO NOTHING` skipped the insertion. The stored memory
      // keeps its old content.
      if (!created) throw new ApiError(400, 'MemoryExists', { code: 1500 });
      return formatMemoryForApp(created);
    }),
    createAuthenticatedRoute('PUT', '/v1/chat/memories', (request) => {
      const { cid, clientMemoryId, content } = request.body(
        memoryIdSchema.extend({ content: memorySchema.shape.content }),
      );
      // `RETURNING` changes and reads the row in one statement, so no row means that the memory
      // does not exist. The timestamp is not touched, so an edited memory keeps its place in the
      // list.
      const changed = db
        .prepare(
          'UPDATE memories SET content = ? WHERE cid = ? AND client_memory_id = ? RETURNING *',
        )
        .get(content, findChatId(request, cid), clientMemoryId) as MemoryRow | undefined;
      if (!changed) throw notFound('MemoryNotFound');
      return formatMemoryForApp(changed);
    }),
    createAuthenticatedRoute('DELETE', '/v1/chat/memories', (request) => {
      const { cid, clientMemoryId } = request.body(memoryIdSchema);
      // Deleting a memory that does not exist succeeds, so a repeated request does no harm.
      // Editing one fails instead.
      db.prepare('DELETE FROM memories WHERE cid = ? AND client_memory_id = ?').run(
        findChatId(request, cid),
        clientMemoryId,
      );
    }),
    createAuthenticatedRoute('GET', '/v1/chat/memories', (request) => {
      const { cid, memberId, limit, loadMoreKey } = request.fields(memoryListQuerySchema);
      // The pair comparison continues after the last row of the previous page. After a memory with
      // time 1000 and id 7 come those with an earlier time, and those with time 1000 and an id
      // below 7. Without the id, memories with equal times could be skipped or repeated at a page
      // border.
      const rows = db
        .prepare(
          `SELECT * FROM memories
           WHERE cid = :cid AND member_id = :memberId AND (client_memory_ts, id) < (:time, :id)
           ORDER BY client_memory_ts DESC, id DESC LIMIT :limit`,
        )
        .all({
          ...parsePagingCursor(loadMoreKey),
          cid: findChatId(request, cid),
          memberId,
          limit: limit + 1,
        }) as MemoryRow[];
      // The cursor holds the same two values, in the same order, as the comparison and the sorting
      // in the query.
      const { items, ...page } = toPage(rows, limit, (last) =>
        createPagingCursor(last.client_memory_ts, last.id),
      );
      return { memories: items.map(formatMemoryForApp), ...page } satisfies MemoryPage;
    }),
    createAuthenticatedRoute('POST', '/v1/chat/sync/memories/batch-import', (request) => {
      // The entries are left unchecked here so that one invalid memory does not reject the whole
      // batch. More than 100 entries do.
      const { cid, memories } = request.body(
        chatIdSchema.extend({ memories: z.array(z.unknown()).max(100) }),
      );
      // Called only for its check, since `importMemory` trusts the `cid` it receives.
      findChatId(request, cid);
      // Invalid and duplicate memories are returned as results and not thrown, so they do not undo
      // the others. An exception from the database undoes the whole batch.
      return { results: db.transaction(() => memories.map((input) => importMemory(cid, input)))() };
    }),
  ];

  function importMemory(cid: string, input: unknown): MemoryImportResult {
    const memory = memorySchema.safeParse(input);
    if (!memory.success) {
      // The input can be anything, including null, which is replaced by an empty object before its
      // id is read. An entry with the id "a" and empty content fails under "a"; null fails under
      // an empty id.
      const { clientMemoryId = '' } = (input ?? {}) as { clientMemoryId?: string };
      return { clientMemoryId, status: 'failed', error: 'Invalid memory' };
    }
    const { clientMemoryId } = memory.data;
    const created = addMemoryToConversation(context, cid, memory.data);
    if (created) return { clientMemoryId, memoryId: String(created.id), status: 'created' };
    // The insertion was skipped, so the id of the stored row has to be read separately. This also
    // covers a client id that occurs twice in one batch: the first entry is 'created' and the
    // second 'exists'.
    const existingId = db
      .prepare('SELECT id FROM memories WHERE cid = ? AND client_memory_id = ?')
      .pluck()
      .get(cid, clientMemoryId);
    return { clientMemoryId, memoryId: String(existingId), status: 'exists' };
  }
};
