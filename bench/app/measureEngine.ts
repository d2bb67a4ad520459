import { generateReply, readReply } from '@/ai';
import { getContacts, updateRole } from '@/core/state';
import type { Contact, MomentItem, UserProfile } from '@/model';
import { getDatabase, markDatabaseInitialized } from '@/store/db/connection';
import type { Samples } from '../figures';
import { LONG_CHAT } from './names';

const ROUNDS = 60;
const USER: UserProfile = { id: 'user', name: 'Anna', status: '' };

const memoryList = Array.from({ length: 30 }, (_, i) => ({
  content: `What Anna likes, number ${i}`,
}));

const makeMoments = (): MomentItem[] =>
  Array.from({ length: 20 }, (_, i) => ({
    id: `moment-${i}`,
    userId: USER.id,
    content: `What Anna did, number ${i}`,
    createdAt: Date.now() - i * 60_000,
    likes: [],
    comments: [],
    visibility: 'public',
  }));

/** A role of the long chat whose next reply is one in which it also looks at the moments. */
const thinking: Partial<Contact> = { interactionCount: 2, memoryCount: 30, memoryList };

const findRole = () => getContacts().find(({ id }) => id === LONG_CHAT);

/** Milliseconds from the wish for a reply to the question to the model, which is never answered. */
async function timeRequest(): Promise<number> {
  const start = performance.now();
  let asked = NaN;
  await generateReply({
    contact: findRole(),
    messages: [],
    moments: makeMoments(),
    profile: USER,
    callbacks: {},
    syncMultipleMessages: async () => undefined,
    askModel: async () => {
      asked = performance.now();
      throw new Error('Nobody answers');
    },
  });
  return asked - start;
}

/** How many rows of the database some work reads. */
async function countRows(work: () => Promise<unknown>): Promise<number> {
  const database = await getDatabase();
  // A transaction is given the driver itself.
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

async function measureRequest() {
  // Until then a role answers without what is stored.
  await getDatabase();
  markDatabaseInitialized();
  const before = findRole();
  updateRole(LONG_CHAT, thinking);
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) times.push(await timeRequest());
  const rows = await countRows(timeRequest);
  if (rows === 0) throw new Error('The role was asked without its chat');
  if (before) updateRole(LONG_CHAT, () => before);
  return { times, rows, usedRows: thinking.memoryCount! };
}

/** A well-formed reply of 20 KB. */
const REPLY = JSON.stringify(
  Array.from({ length: 88 }, () => ({
    type: 'text',
    content: 'It was one of those evenings. '.repeat(7),
  })),
);

/** The clock of a page is too coarse for one reading. */
async function timeHundred(work: () => unknown): Promise<number> {
  const start = performance.now();
  for (let i = 0; i < 100; i += 1) await work();
  return performance.now() - start;
}

async function measureReading(): Promise<Samples> {
  const samples: Samples = { taken: [], floor: [] };
  for (let round = 0; round < ROUNDS; round += 1) {
    samples.taken.push(await timeHundred(() => readReply(REPLY, { name: 'Mika' })));
    samples.floor.push(await timeHundred(() => JSON.parse(REPLY)));
  }
  return samples;
}

/** What a role's reply costs on the device, before and after the model. */
export const measureEngine = async () => ({
  request: await measureRequest(),
  reading: await measureReading(),
});
