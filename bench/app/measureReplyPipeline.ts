import { generateReply, parseModelReply } from '@/ai';
import { getContacts, updateRole } from '@/core/state';
import type { Contact, MomentItem, UserProfile } from '@/model';
import { getDatabase, markDatabaseInitialized } from '@/store/db/connection';
import type { ComparedDurations } from '../measurements';
import { LONG_CHAT_ID } from './names';

const MEASUREMENT_COUNT = 60;
const USER: UserProfile = { id: 'user', name: 'Anna', status: '' };

const memoryList = Array.from({ length: 30 }, (_, i) => ({
  content: `What Anna likes, number ${i}`,
}));

const createMoments = (): MomentItem[] =>
  Array.from({ length: 20 }, (_, i) => ({
    id: `moment-${i}`,
    userId: USER.id,
    content: `What Anna did, number ${i}`,
    createdAt: Date.now() - i * 60_000,
    likes: [],
    comments: [],
    visibility: 'public',
  }));

/**
 * Changes to the role, which make the app use memories and moments (posts of the user) in the
 * request for its next reply.
 */
const memoryFields: Partial<Contact> = { interactionCount: 2, memoryCount: 30, memoryList };

const findLongChatRole = () => getContacts().find(({ id }) => id === LONG_CHAT_ID);

/**
 * Returns how long the app takes to build the request for a role's reply, in milliseconds. The
 * request is not sent.
 */
async function timeRequestBuilding(): Promise<number> {
  const start = performance.now();
  let asked = NaN;
  await generateReply({
    contact: findLongChatRole(),
    messages: [],
    moments: createMoments(),
    profile: USER,
    callbacks: {},
    syncMultipleMessages: async () => undefined,
    askModel: async () => {
      asked = performance.now();
      throw new Error('No model in this benchmark');
    },
  });
  return asked - start;
}

/** Returns how many database rows are read while `work` runs. */
async function countReadRows(work: () => Promise<unknown>): Promise<number> {
  const database = await getDatabase();
  // A transaction passes the driver to its callback, so start an empty transaction to get the
  // driver.
  const driver = await database.transaction(async (connection) => connection);
  const { all } = driver;
  let rows = 0;
  driver.all = async <Row extends object>(...query: Parameters<typeof all>) => {
    const found = await all.call(driver, ...query);
    rows += found.length;
    return found as Row[];
  };
  await work().finally(() => Object.assign(driver, { all }));
  return rows;
}

async function measureRequestBuilding() {
  // Wait for the database. Until the database is ready, roles reply without the stored messages.
  await getDatabase();
  markDatabaseInitialized();
  const before = findLongChatRole();
  updateRole(LONG_CHAT_ID, memoryFields);
  const times: number[] = [];
  for (let round = 0; round < MEASUREMENT_COUNT; round += 1)
    times.push(await timeRequestBuilding());
  const rows = await countReadRows(timeRequestBuilding);
  if (rows === 0) throw new Error('The request did not read any messages');
  if (before) updateRole(LONG_CHAT_ID, () => before);
  return { times, rows, usedRows: memoryFields.memoryCount! };
}

/** A well-formed reply of 20 KB. */
const LONG_REPLY = JSON.stringify(
  Array.from({ length: 88 }, () => ({
    type: 'text',
    content: 'It was one of those evenings. '.repeat(7),
  })),
);

/**
 * Returns the milliseconds for 100 repetitions, because the browser's clock is too coarse for a
 * single run.
 */
async function timeHundredRuns(work: () => unknown): Promise<number> {
  const start = performance.now();
  for (let i = 0; i < 100; i += 1) await work();
  return performance.now() - start;
}

async function measureReplyParsing(): Promise<ComparedDurations> {
  const samples: ComparedDurations = { app: [], reference: [] };
  for (let round = 0; round < MEASUREMENT_COUNT; round += 1) {
    samples.app.push(await timeHundredRuns(() => parseModelReply(LONG_REPLY, { name: 'Mika' })));
    samples.reference.push(await timeHundredRuns(() => JSON.parse(LONG_REPLY)));
  }
  return samples;
}

/** Measures the app's part of a reply: building the request and parsing the response. */
export const measureReplyPipeline = async () => ({
  request: await measureRequestBuilding(),
  reading: await measureReplyParsing(),
});
