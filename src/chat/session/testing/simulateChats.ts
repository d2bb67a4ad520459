import type * as deviceModule from './device';
import type { RandomNumberGenerator, SimulatedConnection } from './SimulatedConnection';
import { ExpectedChat, RECALLED_MESSAGE_PLACEHOLDER, type MessageIdAndText } from './ExpectedChat';

export interface SimulatedUser {
  name: string;
  device: typeof deviceModule;
  connection: SimulatedConnection;
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Returns a random number generator. The same seed gives the same numbers. */
export function createSeededRandomGenerator(seed: number): RandomNumberGenerator {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  };
}

/**
 * Waits until every clock shows a later time than any clock shows now. The clocks of the devices
 * differ slightly, so the next event could otherwise seem to be older than earlier events.
 */
async function waitForClocksToAdvance(users: SimulatedUser[]): Promise<void> {
  const readClocks = () => [Date.now(), ...users.map(({ device }) => device.getServerTime())];
  const moment = Math.max(...readClocks());
  while (Math.min(...readClocks()) <= moment) await pause(1);
}

/**
 * Performs random actions on two devices, and then checks the messages on both devices. Resolves to
 * the faults that this check has found, and to a list of the actions.
 */
export async function play(
  users: [SimulatedUser, SimulatedUser],
  random: RandomNumberGenerator,
  steps: number,
): Promise<{ faults: string[]; story: string[] }> {
  const model = new ExpectedChat();
  const story: string[] = [];
  const background: Promise<unknown>[] = [];
  let count = 0;
  const pick = <Item>(items: readonly Item[]): Item | undefined =>
    items[Math.floor(random() * items.length)];

  const act = async (user: SimulatedUser): Promise<void> => {
    const { name, device, connection } = user;
    const tell = (what: string) => story.push(`${name} ${what}`);
    if (!device.isChatOpen()) {
      tell('opens the chat');
      await follow(device.open());
      // Wait only briefly, because real users do not always wait for the server's response either.
      await pause(2);
      return act(user);
    }
    const own = device.getMessages().filter(({ id }) => model.isShared(id));
    const message = pick(own.slice(-25));
    const words = message && device.getMessageText(message);
    const dice = random() * 100;
    if (dice < 30) {
      const amount = random() < 0.15 ? 25 : 1 + Math.floor(random() * 3);
      tell(`writes ${amount} from number ${count + 1} on`);
      for (let i = 0; i < amount; i += 1) {
        count += 1;
        model.write(device.sendText(`text ${count}`), `text ${count}`);
      }
    } else if (dice < 42) {
      const texts = Array.from({ length: 1 + Math.floor(random() * 4) }, () => `reply ${++count}`);
      tell(`gets ${texts.join(', ')}`);
      device.simulateRoleReply(texts).forEach((id, i) => model.write(id, texts[i]!));
    } else if (dice < 45) {
      count += 1;
      tell(`shows picture ${count}`);
      const words = `picture ${count}`;
      model.write(device.sendImageWithDescription(words), words, ['', words]);
    } else if (dice < 54) {
      if (!message || !device.isTextMessage(message)) return;
      const times = random() < 0.4 ? 2 : 1;
      for (let i = 0; i < times; i += 1) {
        if (i > 0) await pause(random() * 5);
        const better = `${words} better ${++count}`;
        tell(`edits "${words}" to "${better}"`);
        model.edit(message.id, name, better);
        background.push(device.editMessageText(message.id, better));
      }
    } else if (dice < 61) {
      if (!message) return;
      tell(`deletes "${words}"`);
      model.delete(message.id, name);
      device.remove(message.id);
    } else if (dice < 66) {
      if (message?.role !== 'user' || words === RECALLED_MESSAGE_PLACEHOLDER) return;
      tell(`recalls "${words}"`);
      const recalling = device.tryToRecallMessage(message.id);
      model.recall(message.id, false);
      background.push(recalling.then((isSure) => isSure && model.recall(message.id, true)));
    } else if (dice < 68) {
      if (!connection.isUp || connection.lossRate) return;
      tell('clears the chat');
      device.close();
      // Messages that are sent together get times that are 1 ms apart, so the last ones can be up
      // to 30 ms in the future. Wait, because clearing the chat deletes only past messages.
      await pause(30);
      await waitForClocksToAdvance(users);
      await device.clear();
      model.clear();
      await waitForClocksToAdvance(users);
    } else if (dice < 78) {
      tell(connection.isUp ? 'loses the network' : 'has a network again');
      connection.isUp = !connection.isUp;
      device.setNetworkConnected(connection.isUp);
    } else if (dice < 83) {
      connection.lossRate = connection.lossRate ? 0 : 4;
      tell(connection.lossRate ? 'loses answers' : 'gets its answers again');
    } else if (dice < 90) {
      tell('pages back');
      await follow(device.loadOlderMessages());
    } else if (dice < 95) {
      tell('closes the chat');
      device.close();
    } else {
      tell('loads the app anew, with a database that is late');
      background.push(device.reload(random() * 40));
    }
  };

  /**
   * Waits for the end of an action in half of all cases. Otherwise continues immediately, like a
   * user who does not wait.
   */
  const follow = async (work: Promise<unknown>) => {
    background.push(work);
    if (random() < 0.5) await work;
  };

  for (let step = 0; step < steps; step += 1) {
    await act(pick(users)!);
    if (random() < 0.5) await pause(random() * 4);
  }
  await Promise.allSettled(background);

  for (const { connection, device } of users) {
    connection.isUp = true;
    connection.isSlow = false;
    connection.lossRate = 0;
    device.setNetworkConnected(true);
  }
  const faults: string[] = [];
  await Promise.all(
    users.map(async (user) => {
      const { name, device } = user;
      const isUploaded = await uploadAllMessages(user);
      if (!isUploaded) faults.push(`${name} cannot upload everything`);
      const stored = await device.readMessagesOnDevice();
      faults.push(
        ...model.findRevertedEdits(
          name,
          stored.map((message) => toMessageIdAndText(message, device)),
        ),
      );
    }),
  );
  await Promise.all(users.map(loadWholeChat));
  const lists: MessageIdAndText[][] = [];
  for (const { device, name } of users) {
    const shown = device.getMessages().map((message) => toMessageIdAndText(message, device));
    const stored = (await device.readMessagesOnDevice()).map((message) =>
      toMessageIdAndText(message, device),
    );
    if (JSON.stringify(shown) !== JSON.stringify(stored)) {
      faults.push(`${name} shows something else than it stores`);
    }
    faults.push(...model.findFaults(name, shown));
    lists.push(shown.filter(({ id }) => model.isShared(id)));
  }
  const [one, other] = lists.map((list) => JSON.stringify(list));
  if (one !== other) faults.push('the devices differ');
  return { faults, story };
}

const toMessageIdAndText = (
  message: Parameters<typeof deviceModule.getMessageText>[0],
  device: typeof deviceModule,
): MessageIdAndText => ({ id: message.id, words: device.getMessageText(message) });

/**
 * Uploads all unsent messages of a user. Resolves to false if some are still unsent after 20
 * attempts.
 */
async function uploadAllMessages({ device, connection }: SimulatedUser): Promise<boolean> {
  for (let pass = 0; pass < 20; pass += 1) {
    await connection.waitUntilIdle();
    const hasMore = await device.uploadMessagesAndCheckForUnsent();
    if (!hasMore) return true;
  }
  return false;
}

async function loadWholeChat({ device, connection }: SimulatedUser): Promise<void> {
  await device.open();
  await connection.waitUntilIdle();
  for (let page = 0; device.hasMore() && page < 100; page += 1) {
    await device.loadOlderMessages();
    await connection.waitUntilIdle();
  }
}
